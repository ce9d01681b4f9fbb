#pragma once

#include <QList>
#include <QSize>
#include <QStackedWidget>

#include <memory>

class CBaseGraphicsScene;
class CBaseGraphicsView;
class CBeforeAfterView;
class CRulerTool;
class CZoomLevelLabel;
class ICorrectionModuleHost;
class IMainWindowInterface;
class IProcessEngine;
class IViewInterface;
class QAction;
class QToolButton;

namespace Ui {
class PicturePage;
}

/// Shows the picture, alone or beside what it was before, with its sizes, grid and guides.
class PicturePage : public QStackedWidget
{
    Q_OBJECT

public:
    /// What menu and tool bar of the window do to the page.
    struct Commands
    {
        QAction *fit;
        QAction *fullSize;
        QAction *sideBySide;
        QAction *compare;
        QToolButton *compareButton; // works for as long as it is held
        QAction *showGrid;
        QAction *showGuides;
        QAction *clearGuides;
        QAction *editGuides;
    };

    PicturePage(IProcessEngine &engine, const ICorrectionModuleHost &corrections,
                IMainWindowInterface *owner, const Commands &commands);
    ~PicturePage() override;

    QList<IViewInterface *> imageViews() const;
    /// The view that shows the corrected picture now.
    CBeforeAfterView *currentMainView() const { return m_mainView; }
    CBaseGraphicsScene *afterScene() const { return m_afterScene; }
    CRulerTool *ruler() const { return m_ruler; }
    bool isSideBySide() const;

    void resetForNewImage();
    /// Shows the page with the picture, as the user last chose to see it.
    void showPicture();
    void setSideBySide(bool on);
    /// Whether the mouse is over a picture.
    bool isUnderMouse() const;
    void retranslate();

public slots:
    /// After a change of the preferences that concern the views.
    void reloadSettings();

signals:
    /// The picture is larger or smaller on the screen than before.
    void scaleChanged();

private:
    QList<CBaseGraphicsView *> views() const;
    void connectViews(const ICorrectionModuleHost &corrections, IMainWindowInterface *owner);
    void connectSceneSizes();
    void connectComparing();
    void updateImageSizeLabels();
    void onSceneSwitched(bool toBefore);

    const std::unique_ptr<Ui::PicturePage> m_ui;
    IProcessEngine &m_engine;
    const Commands m_commands;
    CBaseGraphicsScene *m_beforeScene;
    CBaseGraphicsScene *m_afterScene;
    CBeforeAfterView *m_mainView;
    CRulerTool *m_ruler;
    CZoomLevelLabel *m_zoomLabel;
    QSize m_initialSize;
    bool m_switching = false;     // between the views, by the program itself
    bool m_showingBefore = false; // in the view of the corrected picture
};
