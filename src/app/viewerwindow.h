#pragma once

#include "editor/mainwindowinterface.h"

#include <QMainWindow>

class CBaseGraphicsScene;
class CBaseGraphicsView;
class CBeforeAfterView;
class CRulerTool;
class IProcessEngine;
class QToolBar;

/// Shows a picture before and after its corrections.
class ViewerWindow : public QMainWindow, public IMainWindowInterface
{
    Q_OBJECT

public:
    explicit ViewerWindow(IProcessEngine &engine);
    ~ViewerWindow() override;

    /// Tells the user why when it can't be opened.
    bool openFile(const QString &path);

    QList<IViewInterface *> imageViews() const override;
    void setClosingEnabled(bool) override {}

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;

private:
    void createViews();
    void createToolBar();
    void createRuler(QToolBar *bar);
    void showLoupeMark(bool show);
    void setSplitView(bool split);
    bool isToolOpen() const;
    /// Without a tool, the mouse drags the picture.
    void updateHandTool();

    IProcessEngine &m_engine;
    CBaseGraphicsScene *m_initialScene;
    CBaseGraphicsScene *m_resultScene;
    CBaseGraphicsView *m_beforeView;
    CBeforeAfterView *m_afterView;
    QAction *m_loupeAction = nullptr;
    QAction *m_rulerAction = nullptr;
    CRulerTool *m_ruler = nullptr;
};
