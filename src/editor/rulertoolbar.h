#pragma once

#include <QFrame>

class CHiDpiPaletteToolButton;
class CRulerTool;
class ColorSwatch;
class QLabel;
class QPushButton;

/// Chooses the direction and colour of new guides, and leaves or clears the ruler.
class RulerToolbar : public QFrame
{
    Q_OBJECT

public:
    RulerToolbar(CRulerTool *rulerTool, QWidget *parent = nullptr);

protected:
    void changeEvent(QEvent *event) override;

private:
    void retranslate();

    CRulerTool *m_rulerTool;
    QLabel *m_caption;
    ColorSwatch *m_color;
    CHiDpiPaletteToolButton *m_vertical;
    CHiDpiPaletteToolButton *m_horizontal;
    QPushButton *m_apply;
    QPushButton *m_reset;
};
