#include "warpanamorphosisoptions.h"

#include "controls/bubblesliders.h"

namespace {

constexpr double kStrongest = 200;

float valueOf(const CFloatBubbleCESlider &slider)
{
    return float(slider.getLogicValue());
}

} // namespace

WarpAnamorphosisOptions::WarpAnamorphosisOptions(QWidget *anchor)
    : AbstractWarpGridOptionsWidget(
          anchor,
          {{ModeHVAnamorphosis,
            "buttonHorizonVertical",
            ":/icons/anamorphose/volume_deformation_HV_idle.svg",
            ":/icons/anamorphose/volume_deformation_HV_selected.svg",
            {24, 24}},
           {ModeDiagonal,
            "buttonDiagonal",
            ":/icons/anamorphose/volume_deformation_diagonal_idle.svg",
            ":/icons/anamorphose/volume_deformation_diagonal_selected.svg",
            {24, 24}}},
          "{1BDB60EB-4DB9-4EF0-9B31-6C18A49B2436}"),
      m_horizontal(addSlider("horizontalSlider", kOwnRows, kStrongest)),
      m_vertical(addSlider("verticalSlider", kOwnRows + 1, kStrongest)),
      m_diagonal(addSlider("diagonalIntensitySlider", kOwnRows + 2, kStrongest))
{
    setObjectName("WarpAnamorphosisOptions");
    for (const CFloatBubbleCESlider *slider : {m_horizontal, m_vertical, m_diagonal}) {
        connect(slider, qOverload<CCEDualString, double>(&CESlider::parameterChanged), this,
                &WarpAnamorphosisOptions::strengthChanged);
        connect(slider, &CESlider::valueChangedManually, this,
                &WarpAnamorphosisOptions::strengthChosen);
    }
    setEditMode(ModeHVAnamorphosis);
    retranslate();
}

void WarpAnamorphosisOptions::setEditMode(EditMode mode)
{
    AbstractWarpGridOptionsWidget::setEditMode(mode);
    m_horizontal->setVisible(mode != ModeDiagonal);
    m_vertical->setVisible(mode != ModeDiagonal);
    m_diagonal->setVisible(mode == ModeDiagonal);
}

WarpAnamorphosisOptions::Strength WarpAnamorphosisOptions::strength() const
{
    if (editMode() == ModeDiagonal)
        return {.diagonal = valueOf(*m_diagonal)};
    return {.horizontal = valueOf(*m_horizontal), .vertical = valueOf(*m_vertical)};
}

void WarpAnamorphosisOptions::setStrength(const Strength &strength)
{
    m_horizontal->setValue(double(strength.horizontal), false);
    m_vertical->setValue(double(strength.vertical), false);
    m_diagonal->setValue(double(strength.diagonal), false);
}

QString WarpAnamorphosisOptions::modeText(EditMode mode) const
{
    return mode == ModeDiagonal ? tr("Diagonal") : tr("Horizontal / Vertical");
}

void WarpAnamorphosisOptions::retranslate()
{
    AbstractWarpGridOptionsWidget::retranslate();
    m_horizontal->setTitle(tr("Horizontal"));
    m_vertical->setTitle(tr("Vertical"));
    m_diagonal->setTitle(tr("Diagonal"));
}
