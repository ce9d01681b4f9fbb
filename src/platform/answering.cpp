#include "answering.h"

#include "volumes.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QThread>

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

#include <sys/statfs.h>

using std::chrono::steady_clock;

namespace {

constexpr std::chrono::milliseconds kPatience(1000);
constexpr std::chrono::milliseconds kTrust(250); // so that a look at many files costs few questions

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

} // namespace

bool isAnswering(const QString &path)
{
    const auto *const application = QCoreApplication::instance();
    const bool mayWait = !application || application->thread() != QThread::currentThread();
    return mayWait || !isSilent(path);
}

bool isSilent(const QString &path)
{
    const QString share = shareOf(path);
    return !share.isEmpty() && !isAnswering(share, [file = QFile::encodeName(path)] {
        struct statfs facts = {}; // which no cache knows
        statfs(file.constData(), &facts);
    });
}

bool isAnswering(const QString &path, const std::function<void()> &ask)
{
    static auto *const s_shares = new Shares; // which threads may still use when the program ends
    std::unique_lock lock(s_shares->mutex);
    Share &share = s_shares->byPath[path];
    if (!share.isAsked) {
        const auto now = steady_clock::now();
        if (now < share.trustEnds)
            return true;
        share.isAsked = true;
        share.patienceEnds = now + kPatience;
        std::thread([&share, ask] {
            ask();
            const std::lock_guard lock(s_shares->mutex);
            share.isAsked = false;
            if (const auto now = steady_clock::now(); now < share.patienceEnds)
                share.trustEnds = now + kTrust;
            s_shares->answered.notify_all();
        }).detach();
    }
    return s_shares->answered.wait_until(lock, share.patienceEnds,
                                         [&share] { return !share.isAsked; });
}

bool isFolder(const QString &path)
{
    return isAnswering(path) && QFileInfo(path).isDir();
}
