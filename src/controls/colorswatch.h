#pragma once

#include <QAbstractButton>
#include <QColor>

/// A small field of colour. A click lets the user choose another.
class ColorSwatch : public QAbstractButton
{
    Q_OBJECT

public:
    explicit ColorSwatch(const char *name, QWidget *parent = nullptr);

    /// Which colour it is, for the tool tip and for screen readers.
    void setName(const QString &name);
    QColor color() const { return m_color; }
    void setColor(const QColor &color);

signals:
    /// By the user.
    void colorChosen(QColor color);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void choose();

    QColor m_color;
};
