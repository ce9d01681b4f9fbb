#include "application.h"

#include "framework/exception.h"
#include "kit/appearance.h"
#include "utils/background.h"
#include "utils/log.h"
#include "utils/productname.h"

#include <QEvent>

using namespace JUV_NAMESPACE;

CApplication::CApplication(int &argc, char **argv) : QApplication(argc, argv)
{
    setOrganizationName("Juv Labs");
    setApplicationName(kProductName);
    QThreadPool::globalInstance()->setMaxThreadCount(qMax(4, QThread::idealThreadCount()));
}

CApplication::~CApplication()
{
    backgroundThreads()->waitForDone(1000); // they use what is destroyed with the program
}

void CApplication::setUpAppearance()
{
    JUV_NAMESPACE::setUpAppearance(this);
    m_errors.Retranslate();
}

bool CApplication::notify(QObject *receiver, QEvent *event)
try {
    const bool isDrop = event->type() == QEvent::DragEnter || event->type() == QEvent::DragMove ||
                        event->type() == QEvent::DragLeave || event->type() == QEvent::Drop;
    if (isDrop && activeModalWidget()) { // a dialog has to be answered first
        event->ignore();
        return true;
    }
    return QApplication::notify(receiver, event);
} catch (const std::bad_alloc &) {
    m_errors.ShowOutOfMemoryDialog();
    return false;
} catch (const Juv::Exception &exception) {
    writeLog('E', "CApplication::notify",
             QString::fromStdString(exception.Text() + ' ' + exception.Details()));
    return false;
} catch (const std::exception &exception) {
    writeLog('E', "CApplication::notify", exception.what());
    return false;
}
