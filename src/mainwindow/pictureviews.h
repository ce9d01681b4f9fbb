#pragma once

#include "windowcontext.h"

#include <QList>
#include <QObject>
#include <QPointer>
#include <QSize>

class CBaseGraphicsScene;
class CBeforeAfterView;
class CRulerTool;
class CZoomLevelLabel;
class IMainWindowInterface;
class IViewInterface;

/// Shows the picture, alone or beside what it was before, with its sizes, grid and guides.
class PictureViews : public QObject
{
    Q_OBJECT

public:
    PictureViews(const WindowContext &context, IMainWindowInterface *owner);
    ~PictureViews() override;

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
    void connectViews(IMainWindowInterface *owner);
    void connectSceneSizes();
    void connectComparing();
    void updateSideBySide();
    void updateImageSizeLabels();
    void onSceneSwitched(bool toBefore);

    const WindowContext m_context;
    CBaseGraphicsScene *m_beforeScene;
    CBaseGraphicsScene *m_afterScene;
    CBeforeAfterView *m_mainView;
    CRulerTool *m_ruler;
    CZoomLevelLabel *m_zoomLabel;
    QSize m_initialSize;
    bool m_switching = false;     // between the views, by the program itself
    bool m_showingBefore = false; // in the view of the corrected picture
};
