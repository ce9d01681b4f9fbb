#include "linepatterns.h"

#include "utils/settings.h"

#include <QPainter>

namespace {

const QString kEdgePenColorKey = QStringLiteral("JuvEdgePenColor");

QIcon lineIcon(const char *name)
{
    return QIcon(QString(":/icons/tiltshift/line_%1.svg").arg(name));
}

} // namespace

QPixmap tintedIconPixmap(const QIcon &icon, const QColor &color, bool wide)
{
    const int height = wide ? 3 : 2;
    QPixmap pixmap = icon.pixmap(QSize(6, height), 1.0);
    if (pixmap.isNull())
        return pixmap;
    QPainter painter(&pixmap);
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(0, 0, pixmap.width(), height - 1, color);
    return pixmap;
}

CLineIconSet::CLineIconSet()
    : m_icons{lineIcon("full_idle"), lineIcon("full_hover"), lineIcon("dash_idle"),
              lineIcon("dash_hover")}
{
}

void CLineIconSet::setColor(const QColor &color)
{
    for (size_t i = 0; i < m_icons.size(); ++i)
        m_pixmaps[i] = tintedIconPixmap(m_icons[i], color, i % 2 == 1);
}

QColor loadEdgePenColor()
{
    return QColor(JUV_NAMESPACE::CSettings().value(kEdgePenColorKey, "#EEEEEE").toString());
}

void saveEdgePenColor(const QColor &color)
{
    JUV_NAMESPACE::CSettings().setValue(kEdgePenColorKey, color.name());
}
