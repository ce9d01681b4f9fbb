#pragma once

#include "bridge/juvimagewrapper.h"
#include "editor/mainwindowinterface.h"
#include "processing/applicationmode.h"
#include "utils/serialization.h"

#include <QMainWindow>
#include <QPointer>

#include <memory>

class BrowserPage;
class CCorrectionModuleHost;
class CMainWindowUiLocker;
class EditorPanels;
class HelpMenu;
class IProcessEngine;
class OpenedFile;
class PictureCommands;
class PictureOpening;
class PicturePage;
class PictureSaving;
class QSessionManager;
class ToolStrip;
class WindowAppearance;

namespace JUV_NAMESPACE {
class PhotoshopDataStructure;
}

namespace Ui {
class MainWindow;
}

/// The window that people work in: the browser, the opened picture and its corrections.
///
/// It has the menu and two pages: the browser, and the opened picture. Each part of the window
/// looks after one topic and gets only the widgets and actions of that; the window connects the
/// parts, and decides which actions can be used.
class CMainWindow : public QMainWindow, public IMainWindowInterface, public SerializableUiImpl
{
    Q_OBJECT
    Q_INTERFACES(SerializableUiImpl ISerializableInterface)

public:
    /// Engine, corrections and host must outlive the window, which adds the modules to
    /// `corrections`. The host is the request of the program that the window works for, if there is
    /// one.
    CMainWindow(IProcessEngine &engine, CCorrectionModuleHost &corrections, ApplicationMode mode,
                JUV_NAMESPACE::PhotoshopDataStructure *host = nullptr);
    ~CMainWindow() override;

    /// Shows the window with the picture or folder that the program was started with.
    void open(const QStringList &paths);
    /// Called when the program is started again: shows the window, and opens what was given.
    void openFromOutside(const QStringList &paths);
    // Open the picture of a host application. When this fails, they show the user why.
    /// The window shows as soon as there is something to see.
    bool openFile(const QString &path);
    bool openPhotoshopImage(const CJuvImageWrapperPtr &picture);
    /// Shows the welcome, unless it is switched off, after the picture that the program was started
    /// with.
    void showOnboardingIfNeeded();
    /// Whether closing saves the changes without a question.
    void setSavingUnasked(bool unasked);
    /// Whether a picture was saved, or handed back, since the window was made.
    bool isImageSaved() const;
    /// If something may be lost, closes the window now, while questions can still be asked. Cancels
    /// the logout when the window stays open.
    void onSessionEnding(QSessionManager &session);
    /// Adds menu entries that crash the program, to test what follows.
    void addCrashTests();

    QList<IViewInterface *> imageViews() const override;

    // For undo steps: which view shows the picture.
    QWidget *formWidget() override { return this; }
    QString identifier() const override { return QStringLiteral("MainWindow"); }
    QByteArray serializeExclusive() override;
    void deserializeExclusive(const QByteArray &data, bool needProcessing,
                              const QString &actionText) override;

signals:
    void firstTimeShowed();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void changeEvent(QEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    /// When the focused widget was hidden or closed, the picture gets the focus.
    bool focusNextPrevChild(bool next) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    enum class Page { Browser, Picture };

    void addPicturePage();
    void addPanels();
    void addCommands();
    void addBrowser();
    void connectFiles();
    void connectEngine();
    void connectBrowser();
    void connectDrops();
    void connectActions();
    /// Choosing, turning and naming pictures is left to the program that the window works for.
    void hideWhatHostsDo();
    void addShortcuts();

    /// Enables the actions that can be used now, and disables all others.
    void updateActions();
    void changeCaption();
    bool isBrowserShown() const;
    /// Whether the window or its floating panels have the keyboard.
    bool hasKeyboard() const;
    /// Whether a tool uses the mouse on the picture, which it would otherwise drag.
    bool isToolOpen() const;
    /// Shows the page with the bars and panels that belong to it. The browser only shows once the
    /// picture is closed, which the user may cancel: then it returns false.
    bool showPage(Page page);
    void openFolder(const QString &folder);
    /// Cancels the loading of another picture. False when none is loading.
    bool keepPresentPicture();
    /// Called when another picture couldn't be opened.
    void returnToPresentPicture();
    void onEnter();
    void onEscape();
    void warnOfSeveralPictures();
    void showPreferences();

    const std::unique_ptr<Ui::MainWindow> m_ui;
    IProcessEngine &m_engine;
    CCorrectionModuleHost &m_corrections;
    const bool m_isStandalone; // else the window works for another program

    // Children of the window
    WindowAppearance *m_appearance;
    PicturePage *m_picture;
    EditorPanels *m_panels;
    ToolStrip *m_toolStrip;
    OpenedFile *m_openedFile;
    PictureSaving *m_saving;
    PictureOpening *m_opening;
    PictureCommands *m_commands;
    CMainWindowUiLocker *m_locker;
    HelpMenu *m_help;
    BrowserPage *m_browser = nullptr; // only when standalone

    QPointer<QWidget> m_focusBeforeWait; // as a disabled widget loses it
    bool m_firstShow = true;
    bool m_isClosing = false; // perhaps: the user may still cancel
};
