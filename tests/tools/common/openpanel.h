#pragma once

#include "corrections/basecorrectionmodule.h"
#include "corrections/basecorrectionsettings.h"
#include "corrections/correctionmodulehost.h"
#include "corrections/outsidepanelwidget.h"
#include "corrections/plainmodule.h"
#include "editor/basegraphicsscene.h"
#include "editor/undocontroller.h"
#include "processing/opened.h"

#include <QAbstractButton>

/// EXIF entries of a picture, by the names that Exiv2 gives them.
using ExifTags = std::vector<std::pair<const char *, const char *>>;

/// A picture with one correction module and its panel, in a frame as the window has it. Its crop
/// module is a plain one.
template <typename Module>
class OpenPanel
{
public:
    explicit OpenPanel(const ExifTags &tags = {}, int orientationTag = 1,
                       Juv::Size size = {1200, 800})
        : opened(orientationTag, size),
          scene(false, &opened.engine, nullptr),
          host(&opened.engine, nullptr)
    {
        host.setAfterScene(&scene);
        host.addCorrectionModule(std::make_unique<Module>());
        host.addCorrectionModule(std::make_unique<PlainModule>("Crop"));
        module = static_cast<Module *>(host.modules().first());
        frame.setCorrectionModule(module, &host);
        undo.setProcessEngine(&engine);
        undo.registerObject(&frame);
        undo.registerObject(&engine);
        undo.registerObject(&host);
        if (!tags.empty()) {
            TestPictures::writeTags(opened.path, tags);
            opened.open();
        }
        host.resetForNewImage();
        undo.resetUndoStack();
        undo.createUndoCommand();
        frame.show();
    }
    ~OpenPanel()
    {
        undo.resetUndoStack();
        undo.unregisterObject(&host);
        undo.unregisterObject(&engine);
        undo.unregisterObject(&frame);
        undo.setProcessEngine(nullptr);
    }

    template <typename Widget = QAbstractButton>
    Widget *control(const char *name) const
    {
        return frame.template findChild<Widget *>(name);
    }
    void click(const char *name) { control(name)->click(); }
    bool isChecked(const char *name) const { return control(name)->isChecked(); }

    /// Full pixels, as a file would have them.
    QImage saved() { return engine.processOpenedImageForPS().qImageRef().copy(); }

    Opened opened;
    CProcessEngine &engine = opened.engine;
    CBaseGraphicsScene scene;
    CCorrectionModuleHost host;
    Module *module;
    COutsidePanelWidget frame;
    CUndoController &undo = CUndoController::instance();
};
