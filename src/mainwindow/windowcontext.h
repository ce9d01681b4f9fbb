#pragma once

#include "processing/applicationmode.h"

class ICorrectionModuleHost;
class IProcessEngine;
class QMainWindow;

namespace JUV_NAMESPACE {
class PhotoshopDataStructure;
}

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
    /// The request of a host that hands over pixels instead of a file, else null.
    JUV_NAMESPACE::PhotoshopDataStructure *host;

    /// Otherwise the window works for another program, which hands over one picture.
    bool isStandalone() const { return mode == ApplicationMode::Standalone; }
};
