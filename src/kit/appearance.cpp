#include "appearance.h"

#include "accessibility.h"
#include "customjuvappstyle.h"
#include "utils/languagemanager.h"
#include "utils/log.h"

#include <QApplication>
#include <QDir>
#include <QFile>
#include <QFontDatabase>
#include <QIcon>

#include <utility>

namespace JUV_NAMESPACE {
namespace {

/// Restores our look when the user chooses another for the desktop. KDE gives its new style,
/// colours and fonts to all open programs, and our texts would be unreadable.
class LookKeeper : public QObject
{
public:
    using QObject::QObject;

    bool eventFilter(QObject *watched, QEvent *event) override
    {
        const bool isChange = event->type() == QEvent::ApplicationPaletteChange ||
                              event->type() == QEvent::ApplicationFontChange;
        if (isChange && watched == qApp && !std::exchange(m_isChanging, true))
            QMetaObject::invokeMethod(this, &LookKeeper::restore, Qt::QueuedConnection);
        return false;
    }

private:
    void restore()
    {
        QApplication::setPalette({});
        QApplication::setStyle(new CustomJuvAppStyle);
        m_isChanging = false;
    }

    bool m_isChanging = false; // by the desktop, then by us
};

} // namespace

QStringList setAppStyleSheet(const QStringList &fileNames, QApplication *application)
{
    if (!CHECK("setAppStyleSheet", application && !fileNames.isEmpty()))
        return {};
    QByteArray sheet;
    QStringList read;
    for (const QString &fileName : fileNames) {
        QFile file(fileName);
        if (!CHECK("setAppStyleSheet", file.open(QIODevice::ReadOnly), fileName))
            continue;
        sheet += file.readAll();
        read += fileName;
    }
    application->setStyleSheet(QString::fromUtf8(sheet));
    return read;
}

void setPredefinedAppStyleSheet(const QString &mainSheet, QApplication *application,
                                bool fromResources)
{
    const QString folder = fromResources ? ":/qss/" : JUV_RESOURCES "/qss/";
    setAppStyleSheet({mainSheet.isEmpty() ? folder + "custom.qss" : mainSheet,
                      folder + "slider.qss", folder + "settings.qss", folder + "message_box.qss",
                      folder + "win.qss"},
                     application);
}

bool loadAppLogoIcon()
{
    QIcon icon;
    // Each new window, menu or tool tip sends them all to the display: larger ones would delay it.
    for (const int size : {16, 32, 48, 96, 128, 256})
        icon.addFile(QString(":/icons/app_icon_orthane/logo_%1.png").arg(size));
    if (icon.availableSizes().isEmpty())
        return false;
    QApplication::setWindowIcon(icon);
    return true;
}

void loadFonts()
{
    const QDir folder(":/fonts");
    for (const QString &file : folder.entryList())
        QFontDatabase::addApplicationFont(folder.filePath(file));

    // Style sheets and painters also use these names, a family for each weight.
    constexpr std::pair<const char *, const char *> kSubstitutes[] = {
        {"RobotoRegular", "Roboto"},
        {"RobotoMedium", "Roboto Medium"},
        {"RobotoLight", "Roboto Light"},
        {"OpenSansLight", "Open Sans Light"},
    };
    for (const auto &[family, substitute] : kSubstitutes)
        QFont::insertSubstitution(family, substitute);
}

void preferDarkIcons()
{
    const QString theme = QIcon::themeName();
    for (const QString &folder : QIcon::themeSearchPaths()) {
        for (const QString &dark : {theme + "-dark", theme + "-Dark"}) {
            if (QFile::exists(folder + '/' + dark + "/index.theme")) {
                QIcon::setThemeName(dark);
                return;
            }
        }
    }
}

void setUpAppearance(QApplication *application)
{
    loadFonts();
    QApplication::setStyle(new CustomJuvAppStyle);
    loadAppLogoIcon();
    preferDarkIcons();
    setPredefinedAppStyleSheet({}, application, true);
    application->installEventFilter(new LookKeeper(application));
    CLanguageManager::instance().loadLanguages();
    CLanguageManager::instance().loadLanguageForApp();
    setUpAccessibility();
}

} // namespace JUV_NAMESPACE
