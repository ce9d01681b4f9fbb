#include "sharewaiting.h"

#include "backgroundsaver/backgroundsaver.h"
#include "kit/messagebox.h"
#include "platform/volumes.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QFileInfo>

namespace {

QString waitingText(const QString &path)
{
    return QCoreApplication::translate("PictureSaving", "Your image is not saved yet.") + '\n' +
           QCoreApplication::translate("PictureSaving", "Waiting for the folder “%1”.")
               .arg(QFileInfo(path).path());
}

QDeadlineTimer patienceFor(const QString &path)
{
    return shareOf(path).isEmpty() ? QDeadlineTimer(QDeadlineTimer::Forever)
                                   : QDeadlineTimer(ShareWaiting::kPatience);
}

} // namespace

bool ShareWaiting::waitFor(const QString &path, const ICustomWaitPredicate &isDone)
{
    const auto reported = reporting(path);
    const QDeadlineTimer patience = patienceFor(path);
    CBackgroundSaver::instance().wait([&] { return isDone() || patience.hasExpired(); });
    return isDone() || CMessageBox::waitMessage(&m_window, waitingText(path), isDone);
}

void ShareWaiting::warn(const QString &path, const ICustomWaitPredicate &isDone)
{
    if (isReporting() && shareOf(m_reported) == shareOf(path))
        return;
    const auto reported = reporting(path);
    CMessageBox::waitMessage(&m_window, waitingText(path), isDone);
}
