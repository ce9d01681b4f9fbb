#include "silentshares.h"

#include "volumes.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QThread>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

#include <sys/statfs.h>

using std::chrono::steady_clock;

namespace {

constexpr std::chrono::milliseconds kPatience(1000);
constexpr std::chrono::milliseconds kTrust(250); // so that checking many files asks only rarely

struct Share
{
    bool isAsked = false; // now, maybe for ever
    steady_clock::time_point patienceEnds;
    steady_clock::time_point trustEnds;
};

struct Shares
{
    std::mutex mutex; // guards what follows
    std::condition_variable answered;
    std::map<QString, Share> byPath;
};

Shares &theShares()
{
    static auto *const s_shares = new Shares; // which threads may still use when the program ends
    return *s_shares;
}

QStringList askedShares()
{
    const std::lock_guard lock(theShares().mutex);
    QStringList paths;
    for (const auto &[path, share] : theShares().byPath)
        paths += path;
    return paths;
}

/// Returns when it has answered.
void askShare(const QString &path)
{
    struct statfs facts = {}; // which no cache holds
    statfs(QFile::encodeName(path).constData(), &facts);
    // KDE's program answers that itself. It only asks the server about names that it doesn't know.
    if (const QString share = shareOf(path); share.contains("/kio-fuse-"))
        QFileInfo::exists(share + "/.none");
}

} // namespace

bool mayTouch(const QString &path)
{
    const auto *const application = QCoreApplication::instance();
    const bool mayWait = !application || application->thread() != QThread::currentThread();
    return mayWait || !isSilent(path);
}

bool isSilent(const QString &path)
{
    const QString share = shareOf(path);
    return !share.isEmpty() && !isAnswering(share, [path] { askShare(path); });
}

bool isAnyShareSilent()
{
    // Those asked before may be folders below a mount point.
    const QStringList shares = mountedShares() + askedShares();
    return std::any_of(shares.begin(), shares.end(), isSilent);
}

bool isAnswering(const QString &path, const std::function<void()> &ask)
{
    Shares &shares = theShares();
    std::unique_lock lock(shares.mutex);
    Share &share = shares.byPath[path];
    if (!share.isAsked) {
        const auto now = steady_clock::now();
        if (now < share.trustEnds)
            return true;
        share.isAsked = true;
        share.patienceEnds = now + kPatience;
        std::thread([&shares, &share, ask] {
            ask();
            const std::lock_guard lock(shares.mutex);
            share.isAsked = false;
            if (const auto now = steady_clock::now(); now < share.patienceEnds)
                share.trustEnds = now + kTrust;
            shares.answered.notify_all();
        }).detach();
    }
    return shares.answered.wait_until(lock, share.patienceEnds,
                                      [&share] { return !share.isAsked; });
}

void awaitShare(const QString &path)
{
    const QString share = shareOf(path);
    if (share.isEmpty() || isAnswering(share, [path] { askShare(path); }))
        return;
    Shares &shares = theShares();
    std::unique_lock lock(shares.mutex);
    shares.answered.wait(lock, [&] { return !shares.byPath[share].isAsked; });
}

bool isFolder(const QString &path)
{
    return mayTouch(path) && QFileInfo(path).isDir();
}
