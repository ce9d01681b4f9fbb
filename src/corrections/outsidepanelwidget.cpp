#include "outsidepanelwidget.h"

#include "basecorrectionmodule.h"
#include "basecorrectionsettings.h"
#include "controls/buttons.h"
#include "correctionmodulehostinterface.h"
#include "editor/undocontroller.h"
#include "processing/iprocessengine.h"
#include "utils/log.h"
#include "utils/settings.h"

#include <QCheckBox>
#include <QCoreApplication>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QResizeEvent>
#include <QToolButton>

using JUV_NAMESPACE::CSettings;

namespace {

constexpr int kRowHeight = 11;

// Names of values in the saved state.
const QString kEnabled = "ui.checkBoxEnabled";
const QString kOptionsHidden = "m_isAdditionalOptionsHiden";
const QString kOptionsButtonHidden = "m_isAdditionalOptionsButtonHiden";
const QString kBottomRowHidden = "m_isAdditionalOptionsButtonWidgetHiden";
const QString kHeaderControlEnabled = "m_isAdditionalHeaderControlEnabled";

QString expandedKey(const CBaseCorrectionModule &module)
{
    return "app_correctionExpanded" + module.identifier();
}

// Holds whether the options are hidden, in spite of its name.
QString optionsKey(const CBaseCorrectionModule &module)
{
    return "app_correctionAdditionalOptions" + module.identifier();
}

template <typename Widget>
Widget *makeNamed(const char *name, QWidget *parent)
{
    auto *widget = new Widget(parent);
    widget->setObjectName(name);
    return widget;
}

QHBoxLayout *createRow(QWidget *widget, const QMargins &margins)
{
    auto *row = new QHBoxLayout(widget);
    row->setSpacing(0);
    row->setContentsMargins(margins);
    return row;
}

} // namespace

COutsidePanelWidget::COutsidePanelWidget(QWidget *parent, Qt::WindowFlags flags)
    : QWidget(parent, flags)
{
    // Names and identifiers are set here, where no translation resets them.
    setObjectName("baseUIPanelWidget");
    setProperty("GUID", "{CDE1FBB4-15D8-4F00-A3B7-B6C1F87602CE}");

    auto *panel = makeNamed<QFrame>("panelWidget", this);
    m_central = makeNamed<QWidget>("central", panel);
    m_central->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
    auto *centralLayout = new QVBoxLayout(m_central);
    centralLayout->setSpacing(0);
    centralLayout->setContentsMargins(0, 3, 12, 0);

    auto *panelLayout = new QVBoxLayout(panel);
    panelLayout->setContentsMargins({});
    panelLayout->addWidget(createHeader());
    panelLayout->addWidget(m_central);
    panelLayout->addWidget(createBottomRow());
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(panel);

    setOptionsHidden(false);
    connect(this, &COutsidePanelWidget::onCreateUndoCommand, &CUndoController::instance(),
            &CUndoController::createUndoCommand);
}

COutsidePanelWidget::~COutsidePanelWidget()
{
    if (m_module)
        saveState();
}

QWidget *COutsidePanelWidget::createHeader()
{
    auto *header = makeNamed<QWidget>("header", this);
    header->setFixedHeight(30);
    m_expanded = makeNamed<QCheckBox>("checkBoxExpanded", header);
    m_expanded->setChecked(true);
    m_enabled = makeNamed<QCheckBox>("checkBoxEnabled", header);
    m_title = makeNamed<QLabel>("labelWidgetName", header);
    QFont capitals = m_title->font();
    capitals.setCapitalization(QFont::AllUppercase);
    m_title->setFont(capitals);
    m_additionalHeaderControl = makeNamed<QPushButton>("additionalHeaderControl", header);
    m_additionalHeaderControl->setFixedSize(11, 11);
    m_additionalHeaderControl->hide();
    m_reset = makeNamed<QPushButton>("pushButtonReset", header);
    m_reset->setFixedSize(12, 11);
    m_reset->setIconSize({12, 12});

    QHBoxLayout *row = createRow(header, {9, 1, 9, 3});
    row->addWidget(m_expanded);
    row->addSpacing(2);
    row->addWidget(m_enabled);
    row->addStretch();
    row->addWidget(m_title);
    row->addStretch();
    row->addWidget(m_additionalHeaderControl);
    row->addSpacing(7);
    row->addWidget(m_reset);

    connect(m_expanded, &QCheckBox::toggled, this, &COutsidePanelWidget::onSetExpanded);
    // Not by clicks, which screen readers don't make
    connect(m_enabled, &QCheckBox::toggled, this, &COutsidePanelWidget::onModuleEnabled);
    connect(m_additionalHeaderControl, &QPushButton::clicked, this,
            &COutsidePanelWidget::additionalHeaderButtonClicked);
    connect(m_reset, &QPushButton::pressed, this, &COutsidePanelWidget::onReset);
    return header;
}

QWidget *COutsidePanelWidget::createBottomRow()
{
    m_bottomRow = makeNamed<QWidget>("expandingWidget", this);
    m_additionalOptions = makeNamed<QToolButton>("toolButtonAdditionalOptions", m_bottomRow);
    m_additionalOptions->setFixedSize(11, 11);

    QHBoxLayout *row = createRow(m_bottomRow, {0, 0, 9, 0});
    row->addStretch();
    row->addWidget(m_additionalOptions);

    connect(m_additionalOptions, &QToolButton::clicked, this,
            &COutsidePanelWidget::onHideShowAdditionalOptions);
    return m_bottomRow;
}

QWidget *COutsidePanelWidget::setCorrectionModule(CBaseCorrectionModule *module,
                                                  ICorrectionModuleHost *host)
{
    if (!CHECK("COutsidePanelWidget::setCorrectionModule", module && host))
        return nullptr;
    m_module = module;
    m_host = host;
    setObjectName(module->identifier() + "Pane");

    // Before the panel exists, as it may ask the frame for its state.
    connect(host, &ICorrectionModuleHost::correctionOrModuleStateIsChanged, this,
            &COutsidePanelWidget::onCorrectionOrModuleStateChanged);
    CBaseCorrectionSettings *panel = module->createSettingsWidget(this);
    m_central->layout()->addWidget(panel);
    connect(this, &COutsidePanelWidget::showAdditionalOptions, panel,
            &CBaseCorrectionSettings::onShowAdditionalOptions);
    connect(this, &COutsidePanelWidget::toolWasActivated, panel,
            &CBaseCorrectionSettings::onToolWasActivated);
    connect(this, &COutsidePanelWidget::additionalHeaderButtonClicked, panel,
            &CBaseCorrectionSettings::onAdditionalHeaderButtonClicked);
    connect(panel, &CBaseCorrectionSettings::enableAdditionalHeaderControl, this,
            &COutsidePanelWidget::onEnableAdditionalHeaderControl);

    if (const QVariant showButton = panel->property("ShowHideController"); showButton.isValid())
        setBottomControlsVisible(showButton.toBool(), true);
    connect(panel, &CBaseCorrectionSettings::setBottomControlsVisible, this,
            &COutsidePanelWidget::setBottomControlsVisible);
    connect(panel, &CBaseCorrectionSettings::showBottomControls, this,
            &COutsidePanelWidget::showBottomControls);

    retranslate();
    loadState();
    return panel;
}

void COutsidePanelWidget::loadState()
{
    CSettings settings;
    m_expanded->setChecked(settings.value(expandedKey(*m_module), true).toBool());
    setOptionsHidden(settings.value(optionsKey(*m_module), false).toBool());
}

void COutsidePanelWidget::saveState() const
{
    CSettings settings;
    settings.setValue(expandedKey(*m_module), m_expanded->isChecked());
    settings.setValue(optionsKey(*m_module), m_optionsHidden);
}

void COutsidePanelWidget::onCorrectionOrModuleStateChanged()
{
    if (!CHECK("COutsidePanelWidget::onCorrectionOrModuleStateChanged", m_module))
        return;
    setCheckedSilently(*m_enabled, m_host->isModuleEnabled(m_module->identifier()));
    emit toolWasActivated(m_enabled->isChecked());
}

void COutsidePanelWidget::onModuleEnabled(bool enabled)
{
    if (!CHECK("COutsidePanelWidget::onModuleEnabled", m_module))
        return;
    m_host->makeAction(m_module->identifier(),
                       enabled ? UserAction::ModuleActivate : UserAction::ModuleDeactivate, {});
    emit onCreateUndoCommand(enabled ? "Module enabled" : "Module disabled");
    const IProcessEngine *engine = m_host->processEngine();
    if (engine && engine->isPictureLoaded())
        emit toolWasActivated(enabled);
}

void COutsidePanelWidget::onReset()
{
    if (!CHECK("COutsidePanelWidget::onReset", m_module))
        return;
    m_host->makeAction(m_module->identifier(), UserAction::ModuleReset, {});
    emit onCreateUndoCommand("Reset module");
}

void COutsidePanelWidget::onSetExpanded(bool expanded)
{
    setCheckedSilently(*m_expanded, expanded);
    m_central->setVisible(expanded);
    setBottomControlsVisible(!m_optionsButtonHidden, !m_bottomRowHidden);
    retranslate();
}

void COutsidePanelWidget::onHideShowAdditionalOptions()
{
    setOptionsHidden(!m_optionsHidden);
}

void COutsidePanelWidget::setOptionsHidden(bool hidden)
{
    m_optionsHidden = hidden;
    emit showAdditionalOptions(!hidden);

    const QString icon = QString("image: url(:/icons/additionalOptions/%1%2.svg);")
                             .arg(hidden ? "show-options" : "hide-options");
    m_additionalOptions->setStyleSheet("QToolButton{width:11px; height:11px; " + icon.arg("") +
                                       "}QToolButton:hover{" + icon.arg("-hover") +
                                       "}QToolButton:pressed{" + icon.arg("-active") + "}");
    // The row moves away from under the mouse, which the button wouldn't notice.
    m_bottomRow->setFixedHeight(hidden ? 2 * kRowHeight : kRowHeight);
    m_bottomRow->layout()->setContentsMargins(0, hidden ? kRowHeight : 0, 9, 0);
    QEvent leave(QEvent::Leave);
    QCoreApplication::sendEvent(m_additionalOptions, &leave);
    retranslate();
}

void COutsidePanelWidget::setBottomControlsVisible(bool showButton, bool showTheHoleControl)
{
    m_optionsButtonHidden = !showButton;
    m_bottomRowHidden = !showTheHoleControl;
    m_additionalOptions->setVisible(showButton);
    m_bottomRow->setVisible(m_expanded->isChecked() && (showButton || showTheHoleControl));
}

void COutsidePanelWidget::showBottomControls()
{
    setBottomControlsVisible(!m_optionsButtonHidden, true);
}

void COutsidePanelWidget::onEnableAdditionalHeaderControl(bool enable)
{
    m_additionalHeaderControl->setEnabled(enable);
}

void COutsidePanelWidget::clickAdditionalHeaderControl()
{
    m_additionalHeaderControl->click();
}

bool COutsidePanelWidget::isExpanded() const
{
    return m_expanded->isChecked();
}

bool COutsidePanelWidget::isModuleEnabled() const
{
    return m_module && m_module->isModuleEnabled() && m_enabled->isChecked();
}

bool COutsidePanelWidget::isAdditionalHeaderControlEnabled() const
{
    return m_additionalHeaderControl->isEnabled();
}

bool COutsidePanelWidget::isAdditionalHeaderControlVisible() const
{
    return m_additionalHeaderControl->isVisible();
}

void COutsidePanelWidget::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    if (event->size().height() != event->oldSize().height())
        emit heightIsChanged();
}

void COutsidePanelWidget::changeEvent(QEvent *event)
{
    QWidget::changeEvent(event);
    if (event->type() == QEvent::LanguageChange)
        retranslate();
}

void COutsidePanelWidget::retranslate()
{
    if (m_module) {
        m_title->setText(m_module->title());
        m_enabled->setAccessibleName(m_module->title());
    }
    m_reset->setToolTip(QCoreApplication::translate("baseUIPanelWidget", "Reset correction"));
    m_additionalOptions->setToolTip(m_optionsHidden ? tr("Expand") : tr("Collapse"));
    m_expanded->setAccessibleName(m_expanded->isChecked() ? tr("Collapse") : tr("Expand"));
    for (QAbstractButton *button : std::initializer_list<QAbstractButton *>{
             m_reset, m_additionalOptions, m_additionalHeaderControl})
        button->setAccessibleName(button->toolTip());
}

QByteArray COutsidePanelWidget::serializeExclusive()
{
    return writeStates({
        {kEnabled, m_enabled->isChecked()},
        {kOptionsHidden, m_optionsHidden},
        {kOptionsButtonHidden, m_optionsButtonHidden},
        {kBottomRowHidden, m_bottomRowHidden},
        // The window may be locked while a picture is rendered.
        {kHeaderControlEnabled, m_additionalHeaderControl->isEnabledTo(this)},
    });
}

void COutsidePanelWidget::deserializeExclusive(const QByteArray &data, bool /*needProcessing*/,
                                               const QString & /*actionText*/)
{
    const QVariantMap states = readStates(data);
    if (states.isEmpty())
        return;
    // What is missing stays as it is.
    const auto stored = [&states](const QString &key, bool present) {
        CHECK("COutsidePanelWidget::deserializeExclusive", states.contains(key), key);
        return states.value(key, present).toBool();
    };
    setCheckedSilently(*m_enabled, stored(kEnabled, m_enabled->isChecked()));
    const bool buttonHidden =
        stored(kOptionsButtonHidden, m_optionsButtonHidden) || hideAdditionalOptionsButton();
    setBottomControlsVisible(!buttonHidden, !stored(kBottomRowHidden, m_bottomRowHidden));
    setOptionsHidden(stored(kOptionsHidden, m_optionsHidden));
    onEnableAdditionalHeaderControl(
        stored(kHeaderControlEnabled, m_additionalHeaderControl->isEnabled()));
    emit toolWasActivated(m_enabled->isChecked());
}
