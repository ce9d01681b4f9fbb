#pragma once

#include "platform/silentshares.h"
#include "utils/background.h"
#include "utils/waiting.h"

#include <QScopedValueRollback>
#include <QString>

#include <chrono>
#include <optional>
#include <type_traits>

class QWidget;

/// Waits for files on shares, any of which may keep silent. After some seconds a message box says
/// which, and lets the user give up.
class ShareWaiting
{
public:
    /// How long the window may stand still for a share before the user is notified.
    static constexpr std::chrono::seconds kPatience{3};

    explicit ShareWaiting(QWidget &window) : m_window(window) {}

    /// Waits until the predicate holds. False when the user gives up.
    bool waitFor(const QString &path, const ICustomWaitPredicate &isDone);
    /// Calls the function in the background, as a share may take long to answer. None when the user
    /// gives up.
    template <typename Read>
    std::optional<std::invoke_result_t<Read>> readFrom(const QString &path, const Read &read);
    /// Shows the box at once, until the predicate holds or the user closes it. Does nothing while
    /// one about the same share is open.
    void warn(const QString &path, const ICustomWaitPredicate &isDone);

    /// Whether a box reports a file as unsaved, or soon will.
    bool isReporting() const { return !m_reported.isEmpty(); }
    /// Says that another box reports the file, for as long as the result exists.
    [[nodiscard]] QScopedValueRollback<QString> reporting(const QString &path)
    {
        return QScopedValueRollback(m_reported, path);
    }

private:
    QWidget &m_window;
    QString m_reported; // the path of that file
};

template <typename Read>
std::optional<std::invoke_result_t<Read>> ShareWaiting::readFrom(const QString &path,
                                                                 const Read &read)
{
    const auto readWhenAnswered = [path, read] {
        awaitShare(path);
        return read();
    };
    std::optional<std::invoke_result_t<Read>> result;
    QObject owner;
    runInBackground(&owner, readWhenAnswered, [&](const auto &found) { result = found; });
    return waitFor(path, [&] { return result.has_value(); }) ? result : std::nullopt;
}
