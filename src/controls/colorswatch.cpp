#include "colorswatch.h"

#include <QColorDialog>
#include <QPainter>
#include <QPointer>

ColorSwatch::ColorSwatch(const char *name, QWidget *parent) : QAbstractButton(parent)
{
    setObjectName(name);
    setFixedSize(20, 20);
    setFocusPolicy(Qt::NoFocus);
    connect(this, &QAbstractButton::clicked, this, &ColorSwatch::choose);
}

void ColorSwatch::setName(const QString &name)
{
    setToolTip(name);
    setAccessibleName(name);
}

void ColorSwatch::setColor(const QColor &color)
{
    m_color = color;
    update();
}

void ColorSwatch::choose()
{
    const QPointer<ColorSwatch> self(this); // goes when its tool is closed meanwhile
    const QColor color = QColorDialog::getColor(m_color, window());
    if (!self || !color.isValid())
        return;
    setColor(color);
    emit colorChosen(color);
}

void ColorSwatch::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect().adjusted(1, 1, -1, -1), m_color);
    painter.setPen(underMouse() ? QColor(0xd9, 0xd9, 0xd9) : QColor(0x6c, 0x6c, 0x6c));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}
