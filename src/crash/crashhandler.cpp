#include "crashhandler.h"

#include <QFile>

#include <array>
#include <atomic>
#include <csignal>
#include <cstring>
#include <memory>
#include <vector>

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

// The handler itself does only what is allowed at any moment: no memory, no locks, no Qt.

namespace {

constexpr int kSignals[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGSYS};
constexpr unsigned kLongestReport = 10; // seconds

std::array<char, 4096> s_reportPath;
std::array<char, 4096> s_markerPath;
std::array<char, 64 * 1024> s_stack; // the normal one may be what ran out
std::atomic_flag s_crashed;

struct Command
{
    std::vector<QByteArray> words;
    std::vector<char *> pointers; // to them, as `execv` wants it
};
std::atomic<const Command *> s_sender = nullptr; // old ones are kept, as a crash may be using them

/// Whoever started the program may wait until its output is closed.
void leaveStreams()
{
    const int nothing = open("/dev/null", O_RDWR);
    for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        dup2(nothing, stream);
}

int create(const char *path)
{
    return open(path, O_CREAT | O_TRUNC | O_WRONLY | O_CLOEXEC, 0600);
}

void writeText(int file, const char *text)
{
    [[maybe_unused]] const ssize_t written = write(file, text, std::strlen(text));
}

void writeReport(int signal)
{
    const int file = create(s_reportPath.data());
    const char number[] = {char('0' + signal / 10), char('0' + signal % 10), '\n', '\0'};
    writeText(file, "Signal ");
    writeText(file, number);
    std::array<void *, 100> frames;
    backtrace_symbols_fd(frames.data(), backtrace(frames.data(), int(frames.size())), file);
    close(file);
}

void startSender()
{
    const Command *sender = s_sender;
    if (!sender || _Fork() != 0) // `fork` would wait for locks that the crashed thread may hold
        return;
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    setsid();
    leaveStreams();
    execv(sender->pointers.front(), sender->pointers.data());
    _exit(1);
}

void onFault(int signal)
{
    if (!s_crashed.test_and_set()) {
        alarm(kLongestReport);
        close(create(s_markerPath.data()));
        startSender();
        writeReport(signal); // last: it may fail, or wait for a thread that just loads a library
    }
    raise(signal); // now without a handler
}

template <size_t Size>
void keepPath(const QString &path, std::array<char, Size> &kept)
{
    qstrncpy(kept.data(), QFile::encodeName(path), Size);
}

} // namespace

namespace CrashHandler {

void install(const QString &reportPath, const QString &markerPath)
{
    keepPath(reportPath, s_reportPath);
    keepPath(markerPath, s_markerPath);
    void *frame = nullptr;
    backtrace(&frame, 1); // loads a library at its first use

    const stack_t stack{s_stack.data(), 0, s_stack.size()};
    sigaltstack(&stack, nullptr);
    struct sigaction action = {};
    action.sa_handler = onFault;
    action.sa_flags = int(SA_RESETHAND | SA_ONSTACK);
    for (const int signal : kSignals)
        sigaction(signal, &action, nullptr);
}

void setReportSender(const QStringList &command)
{
    if (command.isEmpty()) {
        s_sender = nullptr;
        return;
    }
    auto sender = std::make_unique<Command>();
    for (const QString &word : command)
        sender->words.push_back(QFile::encodeName(word));
    for (QByteArray &word : sender->words)
        sender->pointers.push_back(word.data());
    sender->pointers.push_back(nullptr);
    static std::vector<std::unique_ptr<Command>> s_all;
    s_all.push_back(std::move(sender));
    s_sender = s_all.back().get();
}

void remove()
{
    for (const int signal : kSignals)
        std::signal(signal, SIG_DFL);
}

} // namespace CrashHandler
