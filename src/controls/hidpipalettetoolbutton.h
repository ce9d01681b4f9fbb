#pragma once

#include <QToolButton>

/// A tool button that draws its icons at their true size, sharp on every screen.
///
/// Without text it shows one icon, or another while it is checked, over the usual button. With text
/// under or beside the icon it draws these two and nothing else.
class CHiDpiPaletteToolButton : public QToolButton
{
    Q_OBJECT
    Q_PROPERTY(QString normalIconFilePath READ normalIconFilePath)

public:
    using QToolButton::QToolButton;

    void setIcons(const QString &normalIcon, const QString &checkedIcon, const QSize &size);
    QString normalIconFilePath() const { return m_normalName; }

    /// One colour for the text, whatever the mouse does.
    void setTextColor(const QColor &color);
    /// 1 is opaque.
    void setOpacityFactor(double factor);

    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    bool paintsItself() const;
    void paintIconAndText();

    QString m_normalName;
    QString m_checkedName;
    QIcon m_normalIcon;
    QIcon m_checkedIcon;
    QSize m_size;
    QColor m_normalText{0x77, 0x77, 0x77};
    QColor m_hoveredText{0xaa, 0xaa, 0xaa};
    QColor m_pressedText{0x55, 0x55, 0x55};
    double m_opacity = 1;
};
