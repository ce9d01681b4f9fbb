#include "onboardingdialog.h"

#include "kit/externallinks.h"
#include "ui_onboardingdialog.h"
#include "utils/applicationstate.h"
#include "utils/languagemanager.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"
#include "webpagefactory.h"

#include <QApplication>
#include <QImageReader>
#include <QMetaEnum>
#include <QPluginLoader>
#include <QTcpSocket>
#include <QTextBlock>
#include <QTextBrowser>
#include <QUrlQuery>

#include <unistd.h>

using namespace JUV_NAMESPACE;

namespace {

const QString kFrequencyKey = QStringLiteral("kOnboardingShowFrequencyKey");
const QString kLastShownKey = QStringLiteral("kOnboardingLastShownDateKey");
const QString kWasShownKey = "OnboardingWasShown" + productVersion();
const QString kUrlTemplateKey = QStringLiteral("Onboarding/Url"); // in the preferences file

/// Draws its pictures as finely as the screens can show them.
class OfflinePage : public QTextBrowser
{
protected:
    QVariant loadResource(int type, const QUrl &name) override
    {
        if (type != QTextDocument::ImageResource)
            return QTextBrowser::loadResource(type, name);
        QImageReader reader(':' + source().resolved(name).path());
        reader.setScaledSize(reader.size() * qApp->devicePixelRatio());
        QPixmap picture = QPixmap::fromImageReader(&reader);
        picture.setDevicePixelRatio(qApp->devicePixelRatio());
        return picture;
    }
};

QString pageLanguage()
{
    const QString language = CLanguageManager::instance().currentLanguageAbbrv();
    return language.compare("zh-CN", Qt::CaseInsensitive) == 0 ? "zh" : language;
}

/// The web view ends a program that root runs, unless its sandbox was given up.
bool canShowOnlinePage()
{
    const bool canRunWebView =
        geteuid() != 0 || qEnvironmentVariableIsSet("QTWEBENGINE_DISABLE_SANDBOX");
    return canRunWebView && !getOnlineWebUrl({}).isEmpty();
}

} // namespace

QUrl getOnlineWebUrl(const QString &language)
{
    QUrl url(CSettings::getStringFromPreferencesFile(kUrlTemplateKey, {}));
    if (url.isEmpty())
        return {};
    QUrlQuery query(url);
    query.addQueryItem("product", "orthane");
    query.addQueryItem("language", language);
    query.addQueryItem("version", productVersion());
    query.addQueryItem("platform", "linux");
    query.addQueryItem("hwid", getUserID());
    url.setQuery(query);
    return url;
}

COnboardingDialog::COnboardingDialog(QWidget *parent)
    : CBaseDialog(parent), m_ui(std::make_unique<Ui::OnboardingDialog>())
{
    m_ui->setupUi(this);
    m_ui->productNameVersionLabel->setText(kProductCoreName + ' ' +
                                           productVersion().section('.', 0, 2));
    m_ui->showFrequencyCombo->setCurrentIndex(CSettings().value(kFrequencyKey, Everytime).toInt());
    connect(m_ui->showFrequencyCombo, &QComboBox::currentIndexChanged, this,
            [](int option) { CSettings().setValue(kFrequencyKey, option); });
    connect(m_ui->closeButton, &QPushButton::clicked, this, &QWidget::close);
    showOfflinePage();
    showOnlinePageWhenReached();
    fixSize({920, 639});
}

COnboardingDialog::~COnboardingDialog() = default;

bool COnboardingDialog::shouldBeShown(const QDate &today)
{
    const CSettings settings;
    const int frequency = settings.value(kFrequencyKey, Everytime).toInt();
    writeLog('I', "COnboardingDialog::shouldBeShown",
             QString("Onboarding frequency: ") +
                 QMetaEnum::fromType<ShowFrequency>().valueToKey(frequency));
    switch (frequency) {
    case Everytime:
        return true;
    case Everyweek:
        return QDate::fromString(settings.value(kLastShownKey).toString(), Qt::ISODate)
                   .daysTo(today) >= 7;
    case FirstStart:
        return !settings.value(kWasShownKey, false).toBool();
    default:
        return false;
    }
}

void COnboardingDialog::showEvent(QShowEvent *event)
{
    CBaseDialog::showEvent(event);
    CSettings settings;
    settings.setValue(kWasShownKey, true);
    settings.setValue(kLastShownKey, QDate::currentDate().toString(Qt::ISODate));
}

void COnboardingDialog::setPage(QWidget *page)
{
    delete std::exchange(m_page, page);
    m_ui->mainView->layout()->addWidget(page);
}

void COnboardingDialog::showOfflinePage()
{
    auto *page = new OfflinePage;
    page->setFrameShape(QFrame::NoFrame);
    page->setOpenLinks(false);
    connect(page, &QTextBrowser::anchorClicked, this, &openExternalLink);
    page->setSource(QUrl(QStringLiteral("qrc:/iav/%1.html").arg(pageLanguage())));
    if (!canShowOnlinePage()) { // the last line promises the page of the maker
        QTextCursor line(page->document()->lastBlock());
        line.select(QTextCursor::BlockUnderCursor);
        line.removeSelectedText();
    }
    setPage(page);
}

void COnboardingDialog::showOnlinePageWhenReached()
{
    if (!canShowOnlinePage())
        return;
    const QUrl url = getOnlineWebUrl(pageLanguage());
    auto *probe = new QTcpSocket(this);
    connect(probe, &QTcpSocket::connected, this, [this, probe, url] {
        probe->deleteLater();
        QPluginLoader library(CStorageLocation::helperProgramPath("libonboardingweb.so"));
        auto *factory = qobject_cast<WebPageFactory *>(library.instance());
        if (CHECK("COnboardingDialog::showOnlinePageWhenReached", factory, library.errorString()))
            setPage(factory->createPage(url, m_ui->mainView));
    });
    probe->connectToHost(url.host(), quint16(url.port(url.scheme() == "http" ? 80 : 443)));
}
