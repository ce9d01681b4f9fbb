#pragma once

#include <QFrame>

class CHiDpiPaletteToolButton;
class CRulerTool;
class QLabel;
class QPushButton;

/// Chooses the direction and colour of new guides, and leaves or clears the ruler.
class RulerToolbar : public QFrame
{
    Q_OBJECT

public:
    RulerToolbar(CRulerTool *rulerTool, QWidget *parent = nullptr);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    void retranslate();
    void showColor();
    void pickColor();

    CRulerTool *m_rulerTool;
    QLabel *m_caption;
    QLabel *m_color;
    CHiDpiPaletteToolButton *m_vertical;
    CHiDpiPaletteToolButton *m_horizontal;
    QPushButton *m_apply;
    QPushButton *m_reset;
};
