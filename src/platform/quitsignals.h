#pragma once

/// Lets the signals that ask a program to end, as a shutdown sends them, quit its event loop.
/// Call it once the application object exists.
void quitOnTerminationSignals();
