#include "crashpostdialog.h"

#include "crash/zipcrashreport.h"
#include "kit/messagebox.h"
#include "ui_crashpostdialog.h"
#include "utils/applicationstate.h"
#include "utils/filehelpers.h"
#include "utils/productname.h"
#include "utils/storagelocation.h"

#include <QDir>

using namespace JUV_NAMESPACE;

CrashPostDialog::CrashPostDialog()
    : m_ui(std::make_unique<Ui::CrashPostDialog>()), m_canSend(!crashReportService().isEmpty())
{
    m_ui->setupUi(this);
    QStringList files = QDir(CStorageLocation::crashTempFilesPath()).entryList(QDir::Files);
    files += QDir(CStorageLocation::loggerFilesPath()).entryList(QDir::Files);
    files += "report.xml";
    m_ui->filesEdit->setPlainText(files.join('\n'));
    m_ui->userLabel->setText(tr("Your user identifier: %1").arg(getUserID()));
    m_ui->sendButton->setText(m_canSend ? tr("Send") : tr("Keep as a file"));
    m_ui->cancelButton->setText(m_canSend ? tr("Don't send") : tr("Close"));
    m_ui->commentsEdit->setFocus();
    connect(m_ui->sendButton, &QPushButton::clicked, this, &CrashPostDialog::makeReport);
    connect(m_ui->cancelButton, &QPushButton::clicked, this, &QDialog::reject);
    fixSize({560, 520});
}

CrashPostDialog::~CrashPostDialog() = default;

void CrashPostDialog::makeReport()
{
    m_ui->sendButton->setEnabled(false);
    auto *report =
        new CZipCrashReport(this, kProductName, m_ui->emailEdit->text(),
                            m_ui->commentsEdit->toPlainText(), CStorageLocation::crashFilesPath());
    report->addDetail("user", getUserID());
    report->addDetail("mode", getLastLaunchMode());
    if (!report->createCrashReport()) {
        CMessageBox::critical(this, tr("The report could not be written."));
        reject();
        return;
    }
    if (!m_canSend) {
        selectFilesInShell(CStorageLocation::crashFilesPath(), {report->zipPath()});
        accept();
        return;
    }
    m_ui->stateLabel->setText(tr("Sending..."));
    connect(report, &CZipCrashReport::resultOfSend, this, [this, report](bool success) {
        if (!success)
            CMessageBox::warning(
                this, tr("The report could not be sent. It is kept in %1").arg(report->zipPath()));
        accept();
    });
    report->sendCrashReport();
}
