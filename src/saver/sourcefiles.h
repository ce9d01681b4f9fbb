#pragma once

#include "saverlink/commands.h"

#include <QTemporaryDir>

namespace BackgroundProcessing {

/// The files that a copy is made from, as they were when it was requested, even if somebody
/// renames, replaces or deletes them before its turn.
class SourceFiles
{
public:
    explicit SourceFiles(const ApplicationCommand::CFileProcessCommand &command);
    ~SourceFiles();
    SourceFiles(const SourceFiles &) = delete;
    SourceFiles &operator=(const SourceFiles &) = delete;

    // Where to read them. Empty for those that the copy doesn't need.
    const QString &picture() const { return m_picture; }
    const QString &calibration() const { return m_calibration; }
    const QString &capture() const { return m_capture; }

    /// False once somebody has written into the picture's file itself.
    bool isPictureUnchanged() const;

private:
    using File = std::shared_ptr<const Juv::Descriptor>;

    QString keep(const QString &path, const File &opened = {});
    bool keepAs(const QString &link, const File &file);

    QTemporaryDir m_folder; // with links to the open files, under the files' names
    QList<File> m_files;
    const Juv::FileStamp m_stamp;
    const QString m_picture;
    const QString m_calibration;
    const QString m_capture;
};

} // namespace BackgroundProcessing
