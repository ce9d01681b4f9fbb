#include "sizestrings.h"

#include "utils/log.h"
#include "utils/settings.h"

#include <QGuiApplication>
#include <QScreen>

#include <array>

namespace JUV_NAMESPACE {
namespace {

struct Unit
{
    QString name;
    double perInch; // 0 for pixels
    int decimals;
};

QSizeF pixelsPerInch()
{
    const QScreen *screen = QGuiApplication::primaryScreen();
    if (!screen)
        return {72, 72};
    return QSizeF(screen->physicalDotsPerInchX(), screen->physicalDotsPerInchY()) *
           screen->devicePixelRatio();
}

} // namespace

QString sizeToString(QSize size)
{
    const std::array<Unit, 4> units{{{QObject::tr("px"), 0, 0},
                                     {QObject::tr("in"), 1, 2},
                                     {QObject::tr("cm"), 2.54, 1},
                                     {QObject::tr("mm"), 25.4, 0}}};
    const auto number = CSettings().value("imageSizeUnits", 0).toUInt();
    const Unit unit = CHECK("sizeToString", number < units.size()) ? units[number] : Unit{{}, 0, 0};

    QSizeF shown = size;
    if (unit.perInch != 0) {
        const QSizeF density = pixelsPerInch() / unit.perInch;
        shown = {size.width() / density.width(), size.height() / density.height()};
    }
    return QString("%1 x %2 %3")
        .arg(shown.width(), 0, 'f', unit.decimals)
        .arg(shown.height(), 0, 'f', unit.decimals)
        .arg(unit.name);
}

QString fileSizeToString(qint64 bytes)
{
    constexpr double kilobyte = 1024;
    constexpr double megabyte = 1024 * kilobyte;
    if (bytes > megabyte)
        return QString::number(bytes / megabyte, 'f', 1) + QObject::tr("MB");
    if (bytes > kilobyte)
        return QString::number(bytes / kilobyte, 'f', 1) + QObject::tr("KB");
    return QString::number(bytes) + QObject::tr("B");
}

} // namespace JUV_NAMESPACE
