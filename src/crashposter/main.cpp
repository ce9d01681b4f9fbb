#include "crashpostdialog.h"
#include "kit/appearance.h"
#include "kit/customjuvappstyle.h"
#include "utils/languagemanager.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"

#include <QApplication>
#include <QCommandLineParser>

using namespace JUV_NAMESPACE;

int main(int argc, char *argv[])
{
    QApplication application(argc, argv);
    QCoreApplication::setOrganizationName("Juv Labs");
    QCoreApplication::setApplicationName(kProductName);
    QCommandLineParser parser;
    CSettings::addPreferencesFileOption(parser);
    parser.process(application);
    CStorageLocation::initializeFromPreferencesFile(
        CSettings::getPreferencesFilePathFromCommandLine(
            parser, CStorageLocation::getDefaultPreferencesFilePath()));

    QApplication::setStyle(new CustomJuvAppStyle);
    loadFonts();
    loadAppLogoIcon();
    setPredefinedAppStyleSheet({}, &application, true);
    CLanguageManager::instance().loadLanguages();
    CLanguageManager::instance().loadLanguageForApp();
    return CrashPostDialog().exec() == QDialog::Accepted ? 0 : 1;
}
