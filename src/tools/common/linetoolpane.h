#pragma once

#include "corrections/basecorrectiontoolpane.h"

class ColorSwatch;
class QHBoxLayout;
class QLabel;
class QPushButton;
class QSvgWidget;

/// The bar of a tool that draws lines: its icon, their colour, and the buttons that every tool has.
class LineToolPane : public CBaseCorrectionToolPane
{
    Q_OBJECT

public:
    LineToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId);

    void setIcon(const QString &resource);
    void setLineColor(const QColor &color);
    void setPreviewButtonEnabled(bool enabled);
    /// For tools whose work shows at once.
    void hidePreviewButton();

protected:
    /// Between the colour and the buttons there is room for more.
    QHBoxLayout *row() const { return m_row; }
    int optionsPlace() const;

    void resizeEvent(QResizeEvent *event) override;
    void retranslate() override;

private:
    QPushButton *addButton(const char *name);

    QHBoxLayout *m_row;
    QWidget *m_head;
    QSvgWidget *m_icon;
    QLabel *m_caption;
    ColorSwatch *m_color;
    QPushButton *m_preview;
    QPushButton *m_reset;
    QPushButton *m_apply;
};
