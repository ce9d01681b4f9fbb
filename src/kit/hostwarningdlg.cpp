#include "hostwarningdlg.h"

#include "ui_hostwarningdlg.h"

#include <QEvent>

CHostWarningDlg::CHostWarningDlg(QWidget *parent)
    : CBaseDialog(parent), m_ui(std::make_unique<Ui::HostWarningDlg>())
{
    m_ui->setupUi(this);
    m_ui->wUpdateIcon->load(QString(":/icons/messagebox/alert_icon.svg"));
    m_ui->quitButton->setFocus();
    fit();

    connect(m_ui->showExplanatoryCheckBox, &QCheckBox::toggled, this, [this](bool show) {
        m_ui->explanatoryTextLabel->setVisible(show);
        fit();
    });
    connect(m_ui->tryButton, &QPushButton::clicked, this, &QDialog::reject);
    connect(m_ui->quitButton, &QPushButton::clicked, this, [this] {
        m_userChoseToQuit = true;
        reject();
    });
}

CHostWarningDlg::~CHostWarningDlg() = default;

void CHostWarningDlg::changeEvent(QEvent *event)
{
    CBaseDialog::changeEvent(event);
    if (event->type() != QEvent::LanguageChange)
        return;
    m_ui->retranslateUi(this);
    fit();
}

void CHostWarningDlg::fit()
{
    fixSize({600, m_ui->showExplanatoryCheckBox->isChecked() ? 315 : 180});
}
