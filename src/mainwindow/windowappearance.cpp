#include "windowappearance.h"

#include "editor/viewsettings.h"
#include "kit/windowhelpers.h"
#include "processing/iccprofile.h"
#include "processing/iprocessengine.h"
#include "screenparams.h"
#include "ui_mainwindow.h"
#include "utils/settings.h"

#include <QScreen>
#include <QWindow>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kDefaultBackground = 27;
constexpr int kFirstLightBackground = 112; // where dark texts are read better
constexpr QSize kMinimumSize(1008, 729);
constexpr QSize kReducedMinimumSize(1000, 530); // for small screens
constexpr int kFrameHeight = 40;                // that window managers usually take
const QString kGeometryKey = QStringLiteral("MainWindow.geometry");

} // namespace

WindowAppearance::WindowAppearance(const WindowContext &context)
    : QObject(&context.window), m_context(context)
{
    connect(m_context.ui.actionFull_Screen, &QAction::toggled, this, [this](bool on) {
        if (on != m_context.window.isFullScreen())
            onChangeScreenMode();
    });
    m_context.ui.bottomToolBar->addWidget(m_context.ui.bottomWidget);
    m_context.ui.bottomToolBar->setVisible(!m_context.isStandalone());
    m_context.ui.menuBar->setVisible(m_context.isStandalone());
    adjustMinimumSize();
    m_context.window.resize(m_context.window.size().boundedTo(
        m_context.window.screen()->availableSize() - QSize(0, kFrameHeight)));
    m_context.window.restoreGeometry(CSettings().value(kGeometryKey).toByteArray());
    ScreenParams::loadSettingsAndMoveWidgetToScreen(&m_context.window);
    setBackgroundColor(backgroundColor(), false);
    retranslate();
}

void WindowAppearance::adjustMinimumSize()
{
    const QSize room = m_context.window.screen()->availableSize();
    const bool fits = room.boundedTo(kMinimumSize) == kMinimumSize;
    m_context.window.setMinimumSize(fits ? kMinimumSize : room.boundedTo(kReducedMinimumSize));
}

void WindowAppearance::onShown()
{
    const QWindow *handle = m_context.window.windowHandle();
    WinSwitchToDarkTheme(m_context.window);
    IccProfile::UpdateCurrentIccProfilePath(handle->screen());
    connect(handle, &QWindow::screenChanged, this, &WindowAppearance::onScreenChanged,
            Qt::UniqueConnection);
}

void WindowAppearance::onScreenChanged(QScreen *screen)
{
    IccProfile::UpdateCurrentIccProfilePath(screen);
    m_context.engine.forceProcessImage();
    m_context.engine.processLoResInitialImage();
}

void WindowAppearance::save() const
{
    ScreenParams::saveScreenOf(m_context.window);
    const bool fullScreen = m_context.window.isFullScreen();
    CSettings().setValue(kGeometryKey,
                         fullScreen ? m_normalGeometry : m_context.window.saveGeometry());
}

int WindowAppearance::backgroundColor()
{
    return CSettings().value(SettingsKeys::SceneBackgroundColor, kDefaultBackground).toInt();
}

void WindowAppearance::setBackgroundColor(int color, bool saveChanges)
{
    const Ui::MainWindow &ui = m_context.ui;
    const QString sheet("QStackedWidget, QWidget#pageSingleView, QWidget#pageBeforeAfter"
                        "{background-color: rgb(%1, %1, %1);} QGraphicsView{border: none;}"
                        "#pageSingleView QLabel, #pageBeforeAfter QLabel {color: %2;}");
    ui.stackedWidget->setStyleSheet(
        sheet.arg(color).arg(color < kFirstLightBackground ? "#d9d9d9" : "#1b1b1b"));
    for (QGraphicsView *view : ui.stackedWidget->findChildren<QGraphicsView *>())
        view->setBackgroundBrush(QColor(color, color, color));
    if (saveChanges)
        CSettings().setValue(SettingsKeys::SceneBackgroundColor, color);
}

// ---- Full screen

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
    retranslate();
}

void WindowAppearance::onExitFullScreenMode()
{
    if (m_context.window.isFullScreen())
        onChangeScreenMode();
}

void WindowAppearance::retranslate()
{
    QAction *action = m_context.ui.actionFull_Screen;
    action->setChecked(m_context.window.isFullScreen());
    action->setText(action->isChecked() ? tr("&Standard Display") : tr("&Full Screen"));
}
