#pragma once

#include "framework/filestamp.h"

#include <QString>

// The files that this program is writing, or has written. Thread-safe.

namespace Processing {

/// While it exists, the file counts as being written.
class BeingWritten
{
public:
    explicit BeingWritten(const QString &path);
    ~BeingWritten();
    BeingWritten(const BeingWritten &) = delete;
    BeingWritten &operator=(const BeingWritten &) = delete;

private:
    const QString m_path;
};

/// Whether any thread is writing a picture, other than to a share that keeps silent.
bool isWriting();
/// Returns when no thread is writing this file any more; maybe never.
void awaitWriting(const QString &path);

/// Remembers what was written for a picture, here or by the saver.
void noteWritten(const QString &picture, const QString &path, const Juv::FileStamp &file);
/// The file that a save may replace: the chosen one, which may have new times by now, or what we
/// have written there since. Where no file was when the user chose the path, that must come from
/// the same picture: the user hasn't agreed to lose others.
Juv::FileStamp replaceableFile(const QString &picture, const QString &path,
                               const Juv::FileStamp &chosen);

} // namespace Processing
