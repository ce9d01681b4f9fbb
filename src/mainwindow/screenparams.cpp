#include "screenparams.h"

#include "kit/windowhelpers.h"
#include "utils/log.h"
#include "utils/settings.h"

#include <QGuiApplication>
#include <QRegion>
#include <QScreen>
#include <QWidget>

#include <algorithm>

using namespace JUV_NAMESPACE;

namespace {

const QString kScreenKey = QStringLiteral("MainWindow.screen");

} // namespace

ScreenParams ScreenParams::ofScreen(const QScreen *screen)
{
    return screen ? ScreenParams{screen->name(), screen->size(), screen->geometry()}
                  : ScreenParams();
}

ScreenParams ScreenParams::fromVariantMap(const QVariantMap &map)
{
    return {map["name"].toString(), map["size"].toSize(), map["geometry"].toRect()};
}

QVariantMap ScreenParams::toVariantMap() const
{
    return {{"name", name}, {"geometry", geometry}, {"size", size}};
}

qsizetype ScreenParams::findAmong(const QList<ScreenParams> &screens) const
{
    // The name counts more than the size, and that more than the place.
    const auto likeness = [this](const ScreenParams &screen) {
        return 4 * (screen.name == name) + 2 * (screen.size == size) +
               (screen.geometry == geometry);
    };
    return std::ranges::max_element(screens, {}, likeness) - screens.begin();
}

void ScreenParams::saveScreenOf(const QWidget &widget)
{
    CSettings().setValue(kScreenKey, ofScreen(widget.screen()).toVariantMap());
}

void ScreenParams::loadSettingsAndMoveWidgetToScreen(QWidget *widget)
{
    const QList<QScreen *> screens = QGuiApplication::screens();
    if (!CHECK("ScreenParams::loadSettingsAndMoveWidgetToScreen", widget && !screens.isEmpty(),
               "Cannot get screen"))
        return;
    QList<ScreenParams> all;
    for (const QScreen *screen : screens)
        all.append(ofScreen(screen));
    const ScreenParams stored = fromVariantMap(CSettings().value(kScreenKey).toMap());
    QScreen *screen = screens[stored.findAmong(all)];
    if (widget->screen() != screen) {
        widget->setScreen(screen);
        widget->move(screen->availableGeometry().topLeft());
    }

    // The last run may have had more room. A window that spans several screens is left alone.
    QRegion desktop;
    for (const QScreen *other : screens)
        desktop += other->availableGeometry();
    const QRect window = widget->frameGeometry();
    if ((QRegion(window) - desktop).isEmpty())
        return;
    const QRect fitted = fittedInto(roomOn(*screen), window);
    widget->resize(fitted.size());
    widget->move(fitted.topLeft());
}

QRect ScreenParams::fittedInto(const QRect &area, QRect window)
{
    window.setSize(window.size().boundedTo(area.size()));
    window.moveLeft(std::clamp(window.left(), area.left(), area.right() + 1 - window.width()));
    window.moveTop(std::clamp(window.top(), area.top(), area.bottom() + 1 - window.height()));
    return window;
}
