#include "windowappearance.h"

#include "editor/viewsettings.h"
#include "ui_mainwindow.h"
#include "utils/languagemanager.h"
#include "utils/settings.h"

#include <QScreen>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kDefaultBackground = 27;

} // namespace

WindowAppearance::WindowAppearance(const WindowContext &context)
    : QObject(&context.window), m_context(context)
{
    const QSize room = context.window.screen()->availableSize();
    const bool large = room.width() >= 1008 && room.height() >= 729;
    context.window.setMinimumSize(large ? QSize(1008, 729) : room.boundedTo({1000, 530}));
    connect(context.ui.actionFull_Screen, &QAction::triggered, this,
            &WindowAppearance::onChangeScreenMode);
    setBackgroundColor(-1, false);
}

void WindowAppearance::setBackgroundColor(int color, bool saveChanges)
{
    CSettings settings;
    const int level =
        color < 0 ? settings.value(SettingsKeys::SceneBackgroundColor, kDefaultBackground).toInt()
                  : color;
    const Ui::MainWindow &ui = m_context.ui;
    const QString sheet("QStackedWidget, QWidget#pageSingleView, QWidget#pageBeforeAfter"
                        "{background-color: rgb(%1, %1, %1);} QGraphicsView{border: none;}");
    ui.stackedWidget->setStyleSheet(sheet.arg(level));
    for (QGraphicsView *view : ui.stackedWidget->findChildren<QGraphicsView *>())
        view->setBackgroundBrush(QColor(level, level, level));
    if (saveChanges)
        settings.setValue(SettingsKeys::SceneBackgroundColor, level);
}

void WindowAppearance::onChangeScreenMode()
{
    QMainWindow &window = m_context.window;
    if (!window.isFullScreen()) {
        m_normalGeometry = window.saveGeometry();
        m_wasMaximized = window.isMaximized();
        m_context.ui.menuBar->hide();
        window.showFullScreen();
    } else {
        m_context.ui.menuBar->setVisible(m_context.isStandalone());
        if (m_wasMaximized) {
            window.showMaximized();
        } else {
            window.showNormal();
            window.restoreGeometry(m_normalGeometry);
        }
    }
    m_context.ui.actionFull_Screen->setChecked(window.isFullScreen());
    emit screenModeChanged();
}

void WindowAppearance::onExitFullScreenMode()
{
    if (m_context.window.isFullScreen())
        onChangeScreenMode();
}
