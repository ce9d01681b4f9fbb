#include "aboutdlg.h"

#include "colors.h"
#include "ui_aboutdlg.h"
#include "utils/languagemanager.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "websitepages.h"

#include <QCoreApplication>
#include <QDir>
#include <QEvent>
#include <QFile>
#include <QThread>
#include <QVersionNumber>

using JUV_NAMESPACE::CLanguageManager;

namespace {

QString versionText()
{
    const QVersionNumber version = QVersionNumber::fromString(productVersion());
    const QVersionNumber release(version.majorVersion(), version.minorVersion(),
                                 version.microVersion());
    return QString("%1 %2 / %3 %4 / %5")
        .arg(CAboutDlg::tr("Version"), release.toString(), CAboutDlg::tr("Build"))
        .arg(version.segmentAt(3))
        .arg(CAboutDlg::tr("64 bit"));
}

// Nothing while there is no web site.
QString homePageLink()
{
    const QUrl page = websitePageUrl(WebsitePage::About);
    if (page.isEmpty())
        return {};
    return QString("<a href=\"%1\"><span style=\"text-decoration: underline; color:%2;\">%3"
                   "</span></a>")
        .arg(page.toString(QUrl::FullyEncoded), Colors::Accent.name(), page.host());
}

// In English when there is none in this language.
QString licenseAgreement(const QString &language)
{
    QFile file(QString(":/eula/Eula-%1.html").arg(language.toUpper()));
    if (CHECK("licenseAgreement", file.open(QIODevice::ReadOnly), file.fileName()))
        return QString::fromUtf8(file.readAll());
    return language == "en" ? QString() : licenseAgreement("en");
}

// The licences of what the suite is built from, which are installed beside the program.
QFileInfoList licenseFiles()
{
    const QDir folder(QCoreApplication::applicationDirPath() + "/Licenses");
    return folder.entryInfoList({"*.txt"}, QDir::Files, QDir::Name | QDir::IgnoreCase);
}

} // namespace

CAboutDlg::CAboutDlg(QWidget *parent, Qt::WindowFlags flags)
    : CBaseDialog(parent, flags), m_ui(std::make_unique<Ui::aboutDlg>())
{
    m_ui->setupUi(this);

    const QString pictures = ":/icons/aboutDialog_orthane/";
    m_ui->label->setPixmap(pictures + "line-left.png");
    m_ui->label->setMinimumHeight(1); // a small screen may cut it
    m_ui->label_2->load(pictures + "Juv-OT-5.svg");
    m_ui->label_2->setFixedSize(m_ui->label_2->sizeHint());
    m_ui->label_6->load(pictures + "OT.svg");
    m_ui->label_6->setFixedSize(m_ui->label_6->sizeHint());
    m_ui->label_1->setText(kProductName);
    m_ui->verticalLabel->setLeftMargin(12);
    m_ui->verticalLabel->setTopMargin(2);
    m_ui->lbVisitJuvPatentsPage->document()->setDocumentMargin(0);
    retranslate();
    setCornerRadius(0);
    fixSize({540, 508});
    showLicenses();
}

CAboutDlg::~CAboutDlg()
{
    m_licenseReader->requestInterruption();
    m_licenseReader->wait();
}

CAboutDlg *CAboutDlg::showOver(QWidget *parent)
{
    auto *dialog = new CAboutDlg(parent);
    dialog->setAttribute(Qt::WA_DeleteOnClose);
    dialog->show();
    return dialog;
}

void CAboutDlg::updateProductName(const QString &addition)
{
    if (!addition.isEmpty())
        m_ui->label_1->setText(m_ui->label_1->text() + ' ' + addition);
}

bool CAboutDlg::event(QEvent *event)
{
    const bool handled = CBaseDialog::event(event);
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    else if (event->type() == QEvent::WindowActivate)
        m_wasActive = true;
    else if (event->type() == QEvent::WindowDeactivate && m_wasActive)
        close();
    return handled;
}

void CAboutDlg::retranslate()
{
    m_ui->retranslateUi(this);
    setWindowTitle(windowTitle().arg(kProductName));
    m_ui->aboutLabel->setText(versionText());
    m_ui->verticalLabel->setText(tr("© Juv Labs. All rights reserved."));
    const QString link = homePageLink();
    m_ui->lbVisitJuvHomePage->setText(link);
    m_ui->lbVisitJuvHomePage->setVisible(!link.isEmpty());
}

// The agreement shows at once; the long licences of others are added while the user already reads.
void CAboutDlg::showLicenses()
{
    m_ui->lbVisitJuvPatentsPage->setHtml(
        licenseAgreement(CLanguageManager::instance().currentLanguageAbbrv()));
    m_licenseReader.reset(QThread::create([this] {
        const QString separator = '\n' + QString(54, '*') + '\n';
        for (const QFileInfo &info : licenseFiles()) {
            if (QThread::currentThread()->isInterruptionRequested())
                return;
            QFile file(info.filePath());
            if (!file.open(QIODevice::ReadOnly))
                continue;
            const QString text = separator + QString::fromUtf8(file.readAll());
            QMetaObject::invokeMethod(this, [this, text] {
                QTextCursor cursor(m_ui->lbVisitJuvPatentsPage->document());
                cursor.movePosition(QTextCursor::End);
                cursor.insertText(text, QTextCharFormat());
            });
        }
    }));
    m_licenseReader->start();
}
