#include "tiltshiftsettings.h"

#include "controls/buttons.h"
#include "controls/styledcombobox.h"
#include "corrections/correctionmodulehostinterface.h"
#include "tiltshiftcorrection.h"

#include <QCheckBox>
#include <QLabel>
#include <QVBoxLayout>

#include <iterator>

CTiltShiftSettings::CTiltShiftSettings(CTiltShiftCorrection &module, QWidget *parent)
    : CBaseCorrectionSettings(module, parent),
      m_module(module),
      m_tools(createTools(nullptr, {{"tiltshiftTool", ":/icons/tiltshift/tilshift", 40}})),
      m_blurShapeLabel(new QLabel(this)),
      m_blurShape(new CStyledComboBox(this)),
      m_posSymmetric(new QCheckBox(this)),
      m_blurSymmetric(new QCheckBox(this))
{
    setProperty("ShowHideController", false);
    createControls();
    retranslate();
    modulesStateWasChanged();
    connect(m_blurShape, &QComboBox::activated, this, &CTiltShiftSettings::onBlurShapeChosen);
    connect(m_posSymmetric, &QCheckBox::toggled, this,
            &CTiltShiftSettings::onPosSymmetricitychanged);
    connect(m_blurSymmetric, &QCheckBox::toggled, this,
            &CTiltShiftSettings::onBlurSymmetricityChanged);
}

void CTiltShiftSettings::createControls()
{
    m_blurShape->setObjectName("cbBlurShape");
    m_blurShape->setFixedWidth(187);
    m_blurShape->addItems(QStringList(TiltShift::blurShapes().size()));
    m_blurShapeLabel->setBuddy(m_blurShape);
    m_posSymmetric->setObjectName("tiltShiftPosSymmetric");
    m_blurSymmetric->setObjectName("tiltShiftBlurSymmetric");

    auto *shape = new QHBoxLayout;
    shape->setSpacing(0);
    shape->addWidget(m_blurShapeLabel);
    shape->addStretch();
    shape->addWidget(m_blurShape);
    auto *symmetry = new QHBoxLayout;
    symmetry->setSpacing(20);
    symmetry->addWidget(m_posSymmetric);
    symmetry->addWidget(m_blurSymmetric);
    symmetry->addStretch();
    QVBoxLayout *layout = createColumn(this, {kIndent, 0, 0, 0});
    layout->setSpacing(14);
    layout->addWidget(m_tools);
    layout->addLayout(shape);
    layout->addLayout(symmetry);
    layout->addStretch();
}

void CTiltShiftSettings::retranslate()
{
    m_tools->setTexts({}, {tr("Miniature effect")});
    m_blurShapeLabel->setText(tr("Blur shape"));
    m_posSymmetric->setText(tr("Symmetric position"));
    m_blurSymmetric->setText(tr("Symmetric blur"));
    const QString shapes[] = {tr("Circular"), tr("Circular soft"), tr("Circular sharp"),
                              tr("6 Blades"), tr("8 Blades"),      tr("9 Blades")};
    for (int i = 0; i < int(std::size(shapes)); ++i)
        m_blurShape->setItemText(i, shapes[i]);
}

// ---- What the user does

void CTiltShiftSettings::onToolClicked(int, bool activate)
{
    act(activate ? UserAction::SpecificCorrectionActivated : UserAction::CorrectionCancel);
    emit onCreateUndoCommand(activate ? "Tiltshift correction is activated"
                                      : "Tiltshift correction is applied");
}

void CTiltShiftSettings::touchTool()
{
    if (host()->currentCorrectionID() != name())
        act(UserAction::SpecificCorrectionActivated);
}

void CTiltShiftSettings::onPosSymmetricitychanged(bool checked)
{
    touchTool();
    m_module.setPosSymmetric(checked);
    modulesStateWasChanged();
    emit onCreateUndoCommand(
        QString("Tiltshift pos symmetric %1").arg(checked ? "checked" : "unchecked"));
}

void CTiltShiftSettings::onBlurSymmetricityChanged(bool checked)
{
    touchTool();
    m_module.setBlurSymmetric(checked);
    modulesStateWasChanged();
    emit onCreateUndoCommand(
        QString("Tiltshift blur symmetric %1").arg(checked ? "checked" : "unchecked"));
}

void CTiltShiftSettings::onBlurShapeChosen(int index)
{
    act(UserAction::AdditionalControlTouched); // switches it on
    m_module.setBlurShape(TiltShift::blurShapes()[index]);
    modulesStateWasChanged();
    emit onCreateUndoCommand(QString("Tiltshift blur shape %1").arg(m_blurShape->itemText(index)));
}

// ---- What the module is like

void CTiltShiftSettings::modulesStateWasChanged()
{
    const bool isOpen = m_module.isCurrentCorrection() && m_module.isModuleEnabled();
    m_tools->showTools(isOpen ? 0 : -1, -1);
    setCheckedSilently(*m_posSymmetric, m_module.params().posSymmetric);
    setCheckedSilently(*m_blurSymmetric, m_module.params().blurSymmetric);
    m_blurShape->setCurrentIndex(int(TiltShift::blurShapes().indexOf(m_module.blurShape())));
}
