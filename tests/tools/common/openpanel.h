#pragma once

#include "corrections/basecorrectionsettings.h"
#include "corrections/opencorrections.h"
#include "corrections/outsidepanelwidget.h"
#include "corrections/plainmodule.h"

#include <QAbstractButton>

/// EXIF entries of a picture, by the names that Exiv2 gives them.
using ExifTags = std::vector<std::pair<const char *, const char *>>;

/// A picture with one correction module and its panel, in a frame as the window has it. Its crop
/// module is a plain one.
template <typename Module>
class OpenPanel : public OpenCorrections
{
public:
    explicit OpenPanel(const ExifTags &tags = {}) : module(add(std::make_unique<Module>()))
    {
        add(std::make_unique<PlainModule>("Crop"));
        frame.setCorrectionModule(module, &host);
        undo.registerObject(&frame);
        if (!tags.empty()) {
            TestPictures::writeTags(opened.path, tags);
            opened.open();
        }
        start();
        startHistory();
        frame.show();
    }
    ~OpenPanel() { undo.unregisterObject(&frame); }

    /// Opens the picture's file again, as it is now.
    void reopen()
    {
        opened.open();
        host.resetForNewImage();
        render();
        startHistory();
    }

    template <typename Widget = QAbstractButton>
    Widget *control(const char *name) const
    {
        return frame.template findChild<Widget *>(name);
    }
    void click(const char *name) { control(name)->click(); }
    bool isChecked(const char *name) const { return control(name)->isChecked(); }

    Module *module;
    COutsidePanelWidget frame;

private:
    void startHistory()
    {
        undo.resetUndoStack();
        undo.createUndoCommand();
    }
};
