#pragma once

#include "corrections/basecorrectiontoolpane.h"

class ColorSwatch;
class QLabel;
class QPushButton;

/// The bar of a tool that draws lines: their colour, and a preview.
class LineToolPane : public CBaseCorrectionToolPane
{
    Q_OBJECT

public:
    LineToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId);

    void setLineColor(const QColor &color);
    void setPreviewButtonEnabled(bool enabled);
    /// For tools whose changes show at once.
    void hidePreviewButton();

protected:
    /// The position of the colour among the controls.
    int colorPlace() const;

    void retranslate() override;

private:
    QLabel *m_caption;
    ColorSwatch *m_color;
    QPushButton *m_preview;
};
