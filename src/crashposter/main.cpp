#include "crashpostdialog.h"
#include "kit/appearance.h"
#include "utils/applicationstate.h"
#include "utils/logger.h"
#include "utils/productname.h"
#include "utils/storagelocation.h"

#include <QApplication>

using namespace JUV_NAMESPACE;

int main(int argc, char *argv[])
{
    QApplication application(argc, argv);
    QCoreApplication::setOrganizationName("Juv Labs");
    QCoreApplication::setApplicationName(kProductName);
    CStorageLocation::initializeFromCommandLine();
    initLogger("CrashPoster", LoggerType::File);
    incrementCrashCounter(); // nothing but a crash starts this program
    setUpAppearance(&application);
    return CrashPostDialog().exec() == QDialog::Accepted ? 0 : 1;
}
