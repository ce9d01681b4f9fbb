#include "basetask.h"

#include "framework/exception.h"
#include "utils/log.h"

using namespace JUV_NAMESPACE;

bool runGuarded(const QString &name, const std::function<void()> &work)
{
    QString text;
    try {
        work();
        return true;
    } catch (const Juv::Exception &exception) {
        text = QString("exception of Juv framework (%1) occurred: %2")
                   .arg(QString::fromStdString(exception.Text()),
                        QString::fromStdString(exception.Details()));
    } catch (const std::exception &exception) {
        text = QString::fromLocal8Bit(exception.what());
    } catch (...) {
        text = "unknown exception";
    }
    writeLog('W', "runGuarded", name + ": " + text);
    return false;
}
