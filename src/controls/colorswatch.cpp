#include "colorswatch.h"

#include <QColorDialog>
#include <QPainter>
#include <QPointer>
#include <QPushButton>

namespace {

// Wayland shows no program what others have on the screen: every colour picked there is black.
void leaveOutScreenPicker(const QColorDialog &dialog)
{
    constexpr char kText[] = "&Pick Screen Color"; // hidden from `update_translations`: it is Qt's
    for (QPushButton *button : dialog.findChildren<QPushButton *>()) {
        if (button->text() == QColorDialog::tr(kText))
            button->hide();
    }
}

} // namespace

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
    QColorDialog dialog(m_color, window());
    if (qEnvironmentVariableIsSet("WAYLAND_DISPLAY")) // also while we speak X11
        leaveOutScreenPicker(dialog);
    if (dialog.exec() != QDialog::Accepted || !self)
        return;
    const QColor color = dialog.selectedColor();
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
