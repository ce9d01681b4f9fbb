#include "preferencesdlg.h"

#include "controls/internalslider.h"
#include "crash/crashwatcher.h"
#include "editor/viewsettings.h"
#include "kit/aboutdlg.h"
#include "ui_preferencesdlg.h"
#include "utils/applicationstate.h"
#include "utils/languagemanager.h"
#include "utils/productname.h"

#include <QMouseEvent>

using namespace JUV_NAMESPACE;

CPreferencesDlg::CPreferencesDlg(QWidget *parent, std::optional<bool> checksForUpdates,
                                 int backgroundLevel)
    : CBaseDialog(parent),
      m_ui(std::make_unique<Ui::preferencesDlg>()),
      m_initialBackground(backgroundLevel)
{
    m_ui->setupUi(this);
    setWindowModality(Qt::ApplicationModal);
    setHeaderHeight(m_ui->wHeader->maximumHeight());

    QPushButton *about = addButton(
        "pushButtonAbout", QCoreApplication::translate("preferences", "About ") + kProductCoreName);
    m_ui->horizontalLayout->addStretch();
    QPushButton *save =
        addButton("pushButtonSave", QCoreApplication::translate("preferences", "Save"));
    m_ui->horizontalLayout->addSpacing(11);
    QPushButton *cancel =
        addButton("pushButtonCancel", QCoreApplication::translate("preferences", "Cancel"));
    save->setDefault(true);
    save->setFocus();
    connect(about, &QPushButton::clicked, this, [this] { CAboutDlg::showOver(this); });
    connect(save, &QPushButton::clicked, this, &CPreferencesDlg::accept);
    connect(cancel, &QPushButton::clicked, this, &CPreferencesDlg::reject);
    connect(m_ui->pbCloseDialog, &QPushButton::clicked, this, &CPreferencesDlg::reject);

    CLanguageManager &languages = CLanguageManager::instance();
    m_ui->languageComboBox->setModel(languages.model());
    m_ui->languageComboBox->setCurrentIndex(languages.currentLanguageIndex());
    setUpSliders();
    m_ui->checkBoxShowImageSize->setChecked(ViewSettings::isImageSizeShown());
    m_ui->sendCrashLogCheckbox->setChecked(crashReportSendingAllowed());

    m_ui->autoCheckForUpdate->setChecked(checksForUpdates.value_or(false));
    m_ui->autoCheckForUpdate->setVisible(checksForUpdates.has_value());
    m_ui->checkForUpdateLabel->setVisible(checksForUpdates.has_value());
    m_ui->checkForUpdateLabel->installEventFilter(this);
    connect(m_ui->checkForUpdateLabel, &QLabel::linkHovered, this,
            [this](const QString &link) { m_isOverLink = !link.isEmpty(); });
    connect(m_ui->checkForUpdateLabel, &QLabel::linkActivated, this, &CPreferencesDlg::onCheckNow);
    fixSize({648, 512});
}

CPreferencesDlg::~CPreferencesDlg() = default;

QPushButton *CPreferencesDlg::addButton(const QString &name, const QString &text)
{
    auto *button = new QPushButton(text, this);
    button->setObjectName(name);
    button->setMinimumSize(80, 36);
    m_ui->horizontalLayout->addWidget(button);
    return button;
}

void CPreferencesDlg::setUpSliders()
{
    m_ui->colorSlider->initialize({{}, 0, 255, ViewSettings::kUsualBackground});
    m_ui->colorSlider->setBubbleStyle(ColorBubbleCESlider::GreySwatch);
    m_ui->colorSlider->slider()->setValue(m_initialBackground);
    connect(m_ui->colorSlider, qOverload<CCEDualString, int>(&CESlider::parameterChanged), this,
            [this](const CCEDualString &, int level) { emit backgroundChanged(level, false); });

    m_ui->gridOverlaySizeSlider->initialize({{},
                                             ViewSettings::kSmallestGridCell,
                                             ViewSettings::kLargestGridCell,
                                             ViewSettings::kUsualGridCell});
    m_ui->gridOverlaySizeSlider->setBubbleStyle(ColorBubbleCESlider::WhiteText);
    m_ui->gridOverlaySizeSlider->slider()->setValue(ViewSettings::gridCell());
    for (CIntegerBubbleCESlider *slider : {m_ui->colorSlider, m_ui->gridOverlaySizeSlider}) {
        slider->setBubbleParent(this);
        slider->setBubbleAlwaysVisible();
    }
    // Screen readers look for a label only beside the slider itself.
    m_ui->colorSlider->slider()->setAccessibleName(m_ui->label_3->text());
    m_ui->gridOverlaySizeSlider->slider()->setAccessibleName(m_ui->label_2->text());
}

// The text beside the box works as a text of the box would.
bool CPreferencesDlg::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == m_ui->checkForUpdateLabel && event->type() == QEvent::MouseButtonRelease &&
        static_cast<QMouseEvent *>(event)->button() == Qt::LeftButton && !m_isOverLink)
        m_ui->autoCheckForUpdate->toggle();
    return CBaseDialog::eventFilter(watched, event);
}

void CPreferencesDlg::onCheckNow()
{
    if (std::exchange(m_canCheckNow, false))
        emit requestCheckForUpdate();
}

void CPreferencesDlg::accept()
{
    CLanguageManager::instance().changeLanguage(m_ui->languageComboBox->currentIndex());
    emit autoCheckForUpdateChanged(m_ui->autoCheckForUpdate->isChecked());
    allowCrashReportSending(m_ui->sendCrashLogCheckbox->isChecked());
    CCrashWatcher::updateReportSender();
    emit backgroundChanged(m_ui->colorSlider->getLogicValue(), true);
    ViewSettings::setGridCell(m_ui->gridOverlaySizeSlider->getLogicValue());
    ViewSettings::showImageSize(m_ui->checkBoxShowImageSize->isChecked());
    CBaseDialog::accept();
}

void CPreferencesDlg::reject()
{
    emit backgroundChanged(m_initialBackground, false);
    CBaseDialog::reject();
}
