#include "windowappearance.h"

#include "editor/viewsettings.h"
#include "kit/windowhelpers.h"
#include "processing/iccprofile.h"
#include "processing/iprocessengine.h"
#include "screenparams.h"
#include "utils/settings.h"

#include <QAction>
#include <QEvent>
#include <QGraphicsView>
#include <QMainWindow>
#include <QMenuBar>
#include <QScreen>
#include <QWindow>

using namespace JUV_NAMESPACE;

namespace {

constexpr int kFirstLightBackground = 112; // from here on, dark texts are easier to read
constexpr QSize kMinimumSize(1008, 729);
constexpr QSize kReducedMinimumSize(1000, 530); // for small screens
const QString kGeometryKey = QStringLiteral("MainWindow.geometry");

QSize minimumSizeOn(const QScreen &screen)
{
    const QSize room = roomOn(screen).size();
    const bool fits = room.boundedTo(kMinimumSize) == kMinimumSize;
    return fits ? kMinimumSize : room.boundedTo(kReducedMinimumSize);
}

} // namespace

WindowAppearance::WindowAppearance(QMainWindow &window, QWidget &pages, QAction &fullScreen,
                                   IProcessEngine &engine)
    : QObject(&window),
      m_window(window),
      m_pages(pages),
      m_fullScreen(fullScreen),
      m_engine(engine),
      m_hasMenuBar(!window.menuBar()->isHidden())
{
    connect(&m_fullScreen, &QAction::toggled, this, [this](bool on) {
        if (on != m_window.isFullScreen())
            onChangeScreenMode();
    });
    m_window.installEventFilter(this);
    m_window.resize(m_window.size().boundedTo(roomOn(*m_window.screen()).size()));
    const bool isFirstStart =
        !m_window.restoreGeometry(CSettings().value(kGeometryKey).toByteArray());
    ScreenParams::loadSettingsAndMoveWidgetToScreen(&m_window);
    m_window.setMinimumSize(minimumSizeOn(*m_window.screen()));
    if (isFirstStart) // last, as moving or resizing would undo it
        m_window.setWindowState(Qt::WindowMaximized);
    setBackgroundColor(ViewSettings::background(), false);
    retranslate();
}

void WindowAppearance::onShown()
{
    const QWindow *handle = m_window.windowHandle();
    WinSwitchToDarkTheme(m_window);
    IccProfile::UpdateCurrentIccProfilePath(handle->screen());
    connect(handle, &QWindow::screenChanged, this, &WindowAppearance::onScreenChanged,
            Qt::UniqueConnection);
}

// The desktop changes the full screen mode, too.
bool WindowAppearance::eventFilter(QObject *window, QEvent *event)
{
    if (event->type() == QEvent::WindowStateChange) {
        m_window.menuBar()->setVisible(m_hasMenuBar && !m_window.isFullScreen());
        retranslate();
    }
    return QObject::eventFilter(window, event);
}

void WindowAppearance::onScreenChanged(QScreen *screen)
{
    // Never larger: the window would grow to that size, and keep it.
    if (screen)
        m_window.setMinimumSize(m_window.minimumSize().boundedTo(minimumSizeOn(*screen)));
    IccProfile::UpdateCurrentIccProfilePath(screen);
    m_engine.forceProcessImage();
    m_engine.processLoResInitialImage();
}

void WindowAppearance::save() const
{
    ScreenParams::saveScreenOf(m_window);
    const QByteArray place = m_window.isFullScreen() ? m_normalGeometry : m_window.saveGeometry();
    if (!place.isEmpty()) // as when the desktop, and not the program, made the window full screen
        CSettings().setValue(kGeometryKey, place);
}

void WindowAppearance::setBackgroundColor(int color, bool saveChanges)
{
    const QString sheet("QStackedWidget, QWidget#pageSingleView, QWidget#pageBeforeAfter"
                        "{background-color: rgb(%1, %1, %1);} QGraphicsView{border: none;}"
                        "#pageSingleView QLabel, #pageBeforeAfter QLabel {color: %2;}");
    m_pages.setStyleSheet(
        sheet.arg(color).arg(color < kFirstLightBackground ? "#d9d9d9" : "#1b1b1b"));
    for (QGraphicsView *view : m_pages.findChildren<QGraphicsView *>())
        view->setBackgroundBrush(QColor(color, color, color));
    if (saveChanges)
        ViewSettings::setBackground(color);
}

// ---- Full screen

void WindowAppearance::onChangeScreenMode()
{
    if (!m_window.isFullScreen()) {
        m_normalGeometry = m_window.saveGeometry();
        m_wasMaximized = m_window.isMaximized();
        m_window.showFullScreen();
    } else if (m_wasMaximized) {
        m_window.showMaximized();
    } else {
        m_window.showNormal();
        m_window.restoreGeometry(m_normalGeometry);
    }
}

void WindowAppearance::onExitFullScreenMode()
{
    if (m_window.isFullScreen())
        onChangeScreenMode();
}

void WindowAppearance::retranslate()
{
    m_fullScreen.setChecked(m_window.isFullScreen());
    m_fullScreen.setText(m_fullScreen.isChecked() ? tr("&Standard Display") : tr("&Full Screen"));
}
