#pragma once

#include <QString>

class QScreen;

/// The file of the colour profile that the desktop uses for a screen, empty when it knows none.
QString displayProfilePath(const QScreen &screen);
