#pragma once

#include <QList>
#include <QString>

#include <cstdint>

/// The kernel's notices of changes in folders.
class Inotify
{
public:
    enum class Interest {
        Departures, ///< only what moves or deletes a folder in it
        Entries,    ///< what comes, too
        Files,      ///< all changes
    };

    struct Event
    {
        int watch = -1;
        uint32_t mask = 0;
        uint32_t cookie = 0; ///< joins the two halves of a move
        QString name{};      ///< of the entry in the folder; empty for the folder itself
    };

    Inotify();
    ~Inotify();
    Inotify(const Inotify &) = delete;
    Inotify &operator=(const Inotify &) = delete;

    /// Readable when there are events.
    int descriptor() const { return m_descriptor; }
    QList<Event> read();

    /// Returns the number of the watch, -1 on failure. Two paths of one folder share it.
    int watch(const QString &folder, Interest interest);
    void unwatch(int watch);

private:
    const int m_descriptor;
};
