#pragma once

class QFileInfo;

namespace DiskCache {

/// Keeps thumbnails on disk from one run of the program to the next. Safe on every thread.
class CQImageDiskCache
{
public:
    bool remove(const QFileInfo &file);
    /// The file was given another name.
    bool rename(const QFileInfo &from, const QFileInfo &to);
};

} // namespace DiskCache
