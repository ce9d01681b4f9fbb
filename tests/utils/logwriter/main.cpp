// A program that logs and ends, as a log can only be started once in a process.

#include "utils/log.h"
#include "utils/logger.h"
#include "utils/storagelocation.h"

#include <QCoreApplication>

using namespace JUV_NAMESPACE;

namespace {

struct LastWords
{
    ~LastWords() { writeLog('I', "LastWords", "after main"); }
} s_lastWords;

} // namespace

int main(int argc, char *argv[])
{
    const QCoreApplication application(argc, argv);
    const QString text = application.arguments().value(1);
    CStorageLocation::initializeFromPreferencesFile();
    writeLog('W', "main", "before " + text);
    initLogger("test", LoggerType::File);
    writeLog('I', "main", "during " + text);
    QMessageLogger("a", 12, "f").warning("x");
}
