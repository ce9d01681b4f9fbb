#pragma once

#include "abstractwarpgridoptionswidget.h"

/// The options for giving stretched things their proportions back.
class WarpAnamorphosisOptions : public AbstractWarpGridOptionsWidget
{
    Q_OBJECT

public:
    /// 0 to 200; those that the mode doesn't show are 0.
    struct Strength
    {
        float horizontal = 0;
        float vertical = 0;
        float diagonal = 0;
    };

    explicit WarpAnamorphosisOptions(QWidget *anchor);

    void setEditMode(EditMode mode) override;
    Strength strength() const;
    void setStrength(const Strength &strength);

signals:
    // By the user
    void strengthChanged();
    void strengthChosen();

protected:
    QString title() const override { return tr("Volume Deformation"); }
    QString modeText(EditMode mode) const override;
    void retranslate() override;

private:
    CFloatBubbleCESlider *m_horizontal;
    CFloatBubbleCESlider *m_vertical;
    CFloatBubbleCESlider *m_diagonal;
};
