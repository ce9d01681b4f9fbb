#include "hidpipalettetoolbutton.h"

#include "buttons.h"

#include <QPainter>
#include <QStyle>

#include <algorithm>

namespace {

constexpr int kSpacing = 8;

} // namespace

void CHiDpiPaletteToolButton::setIcons(const QString &normalIcon, const QString &checkedIcon,
                                       const QSize &size)
{
    if (normalIcon != m_normalName) {
        m_normalName = normalIcon;
        m_normalIcon = QIcon(normalIcon);
    }
    if (checkedIcon != m_checkedName) {
        m_checkedName = checkedIcon;
        m_checkedIcon = QIcon(checkedIcon);
    }
    m_size = size;
    update();
}

void CHiDpiPaletteToolButton::setTextColor(const QColor &color)
{
    m_normalText = m_hoveredText = m_pressedText = color;
    update();
}

void CHiDpiPaletteToolButton::setOpacityFactor(double factor)
{
    m_opacity = factor;
    update();
}

QSize CHiDpiPaletteToolButton::sizeHint() const
{
    if (!paintsItself())
        return QToolButton::sizeHint();
    const QSize text = textSizeOf(*this);
    const QSize picture = iconSizeOf(*this);
    const int spacing = text.isEmpty() || picture.isEmpty() ? 0 : kSpacing;
    if (toolButtonStyle() == Qt::ToolButtonTextUnderIcon)
        return {std::max(text.width(), picture.width()),
                picture.height() + spacing + text.height()};
    return {text.width() + spacing + picture.width(), std::max(text.height(), picture.height())};
}

bool CHiDpiPaletteToolButton::paintsItself() const
{
    return toolButtonStyle() == Qt::ToolButtonTextUnderIcon ||
           toolButtonStyle() == Qt::ToolButtonTextBesideIcon;
}

void CHiDpiPaletteToolButton::paintEvent(QPaintEvent *event)
{
    if (paintsItself()) {
        paintIconAndText();
        return;
    }
    QToolButton::paintEvent(event);
    QRect target({}, m_size);
    target.moveCenter(rect().center());
    QPainter painter(this);
    (isChecked() ? m_checkedIcon : m_normalIcon)
        .paint(&painter, target, Qt::AlignCenter, isEnabled() ? QIcon::Normal : QIcon::Disabled);
}

void CHiDpiPaletteToolButton::paintIconAndText()
{
    // Icon and text lie at opposite ends of the content; side by side, the text comes first.
    const QRect content =
        QStyle::alignedRect(layoutDirection(), Qt::AlignCenter, sizeHint(), rect());
    const bool isUnder = toolButtonStyle() == Qt::ToolButtonTextUnderIcon;
    const auto place = [&](Qt::Alignment alignment, QSize size) {
        return QStyle::alignedRect(layoutDirection(), alignment, size, content);
    };
    const QRect textRect =
        place(isUnder ? Qt::AlignHCenter | Qt::AlignBottom : Qt::AlignLeft | Qt::AlignVCenter,
              textSizeOf(*this));
    const QRect iconRect = place(
        isUnder ? Qt::AlignHCenter | Qt::AlignTop : Qt::AlignRight | Qt::AlignVCenter, iconSize());

    QPainter painter(this);
    painter.setOpacity(m_opacity);
    painter.setPen(isDown() ? m_pressedText : underMouse() ? m_hoveredText : m_normalText);
    painter.drawText(textRect, Qt::AlignCenter | Qt::TextHideMnemonic, text());
    icon().paint(&painter, iconRect, Qt::AlignCenter,
                 isDown()       ? QIcon::Active
                 : underMouse() ? QIcon::Selected
                                : QIcon::Normal,
                 QIcon::On);
}
