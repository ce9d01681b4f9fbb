#pragma once

#include "processing/applicationmode.h"

class ICorrectionModuleHost;
class IProcessEngine;
class QMainWindow;

namespace Ui {
class MainWindow;
}

/// What all parts of the main window work with. Everything here outlives them.
struct WindowContext
{
    QMainWindow &window;
    Ui::MainWindow &ui;
    IProcessEngine &engine;
    ICorrectionModuleHost &corrections;
    ApplicationMode mode;

    /// Otherwise the window works for another program, which hands over one picture.
    bool isStandalone() const { return mode == ApplicationMode::Standalone; }
};
