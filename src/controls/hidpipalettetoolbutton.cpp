#include "hidpipalettetoolbutton.h"

#include <QPainter>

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

QSize CHiDpiPaletteToolButton::textSize() const
{
    return text().isEmpty() ? QSize(0, 0) : fontMetrics().size(Qt::TextHideMnemonic, text());
}

QSize CHiDpiPaletteToolButton::sizeHint() const
{
    if (toolButtonStyle() != Qt::ToolButtonTextUnderIcon)
        return QToolButton::sizeHint();
    const QSize text = textSize();
    return {std::max(text.width(), iconSize().width()),
            iconSize().height() + kSpacing + text.height()};
}

void CHiDpiPaletteToolButton::paintEvent(QPaintEvent *event)
{
    if (toolButtonStyle() == Qt::ToolButtonTextUnderIcon) {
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
    const QSize text = textSize();
    QRect iconRect({(width() - iconSize().width()) / 2, 0}, iconSize());
    QRect textRect({(width() - text.width()) / 2, 0}, text);
    if (icon().isNull())
        textRect.moveTop((height() - text.height()) / 2);
    else
        textRect.moveBottom(height() - 1);
    if (text.isEmpty())
        iconRect.moveTop((height() - iconRect.height()) / 2);
    else
        iconRect.moveTop(textRect.top() - kSpacing - iconRect.height());

    QPainter painter(this);
    painter.setOpacity(m_opacity);
    painter.setPen(isDown() ? m_pressedText : underMouse() ? m_hoveredText : m_normalText);
    painter.drawText(textRect, Qt::AlignCenter | Qt::TextHideMnemonic, this->text());
    icon().paint(&painter, iconRect, Qt::AlignCenter,
                 isDown()       ? QIcon::Active
                 : underMouse() ? QIcon::Selected
                                : QIcon::Normal,
                 QIcon::On);
}

void setSegmentedButtonStyle(QToolButton &button, bool roundLeftEnd, bool roundRightEnd)
{
    // Neighbours share the line between them.
    button.setStyleSheet(QString("QToolButton { border: 1px solid #666666; %1"
                                 " border-top-left-radius: %2px; border-bottom-left-radius: %2px;"
                                 " border-top-right-radius: %3px;"
                                 " border-bottom-right-radius: %3px; }"
                                 "QToolButton:checked { background-color: #666666; }"
                                 "QToolButton:focus { border: 1px solid #8cbcda; }")
                             .arg(roundLeftEnd ? "" : "border-left-width: 0px;")
                             .arg(roundLeftEnd ? 4 : 0)
                             .arg(roundRightEnd ? 4 : 0));
}
