#pragma once

#include "backgroundsaver/backgroundsaver.h"
#include "bridge/enginedictionary.h"
#include "corrections/correctionmodulehost.h"
#include "framework/testpictures.h"
#include "mainwindow/mainwindow.h"
#include "processing/processengine.h"

#include <QAction>
#include <QTemporaryDir>
#include <QTest>

inline constexpr int kPatience = 30000;

/// The window of the program, and a folder with two pictures.
class Program
{
public:
    Program()
    {
        CeUtils::installDictionaryHooks(OTCEUtils::prepareEngineDictionary,
                                        OTCEUtils::compactPreset);
        for (const char *name : {"a.jpg", "b.jpg"}) {
            Juv::ImageStatus status;
            Juv::SavePixelDataWithExifDeduceFormat(*TestPictures::gradient({600, 400}), nullptr,
                                                   path(name).toStdString(), {}, &status);
        }
        window.show();
    }
    ~Program() { CBackgroundSaver::instance().cancelPendingTasks(); }

    QString path(const QString &name) const { return folder.filePath(name); }
    QAction *action(const char *name) const { return window.findChild<QAction *>(name); }

    /// Returns when the picture can be edited.
    bool open(const QString &name)
    {
        window.open({path(name)});
        return isReady(name);
    }
    bool isReady(const QString &name)
    {
        return QTest::qWaitFor(
            [&] {
                return window.windowTitle().endsWith(name) && !engine.isProcessingActive() &&
                       action("actionSave_As")->isEnabled();
            },
            kPatience);
    }
    bool rotate()
    {
        action("actionRotate_Left")->trigger();
        return isReady({});
    }

    /// Whether the window goes.
    bool close() { return window.close() && window.isHidden(); }

    QTemporaryDir folder;
    CProcessEngine engine;
    CCorrectionModuleHost corrections{&engine, nullptr};
    CMainWindow window{engine, corrections, ApplicationMode::Standalone};
};
