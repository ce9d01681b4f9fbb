#pragma once

#include "perspectivemodes.h"
#include "tools/common/linetoolpane.h"

class QCheckBox;

/// The bar of the perspective tools.
class CKeystoningToolPane : public LineToolPane
{
    Q_OBJECT

public:
    CKeystoningToolPane(QWidget *parent, ICorrectionModuleHost *host);

    void showMode(Keystoning::Mode displayedMode, const QColor &verticalLinesColor);

    /// Whether the user wants a preview as soon as both lines of a pair have been moved.
    static bool isAutoPreviewOn();

signals:
    void verticalLinesColorChanged(QColor color);

protected:
    void retranslate() override;

private:
    QList<QWidget *> m_eightPointsControls;
    ColorSwatch *m_verticalLines;
    QCheckBox *m_autoPreview;
};
