#include "sourcefiles.h"

#include "platform/silentshares.h"
#include "utils/background.h"

#include <QDir>
#include <QStandardPaths>

#include <filesystem>

namespace BackgroundProcessing {

SourceFiles::SourceFiles(const ApplicationCommand::CFileProcessCommand &command)
    : m_folder(QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/juv-XXXXXX"),
      m_stamp(command.inputStamp),
      m_picture(keep(command.inputFileName, command.openedInput)),
      m_calibration(keep(command.cafFileName)),
      m_capture(command.originalExifFileName == command.inputFileName
                    ? m_picture
                    : keep(command.originalExifFileName))
{
    m_folder.setAutoRemove(false);
}

// Qt would access the targets of the links, and so wait for a silent share.
SourceFiles::~SourceFiles()
{
    std::error_code error;
    std::filesystem::remove_all(m_folder.path().toStdString(), error);
}

// Not by the creation time: on exFAT an open file gets a new one when another takes its name.
bool SourceFiles::isPictureUnchanged() const
{
    Juv::FileStamp now = Juv::StampOf(m_picture.toStdString());
    now.created = m_stamp.created;
    return now == m_stamp;
}

// A file that can't be kept open is opened by its name when its turn comes.
QString SourceFiles::keep(const QString &path, const File &opened)
{
    const bool isReachable = mayTouch(path);
    const auto open = [isReachable](const QString &name) {
        return File(new Juv::Descriptor(isReachable ? name.toStdString() : ""), deleteInBackground);
    };
    if (path.isEmpty())
        return path;
    const QString folder = m_folder.filePath(QString::number(m_files.size()));
    const QString link = folder + '/' + QFileInfo(path).fileName();
    // By its name if it is still there: its disk or share may have gone and come back.
    const bool isThere = opened && isReachable && Juv::StampOf(path.toStdString()) == m_stamp;
    if (!QDir().mkpath(folder) || !keepAs(link, opened && !isThere ? opened : open(path)))
        return path;
    const QString sidecar = QStringLiteral(".xmp");
    if (!keepAs(link + sidecar, open(path + sidecar)) && !isReachable)
        QFile::link(path + sidecar, link + sidecar);
    return link;
}

bool SourceFiles::keepAs(const QString &link, const File &file)
{
    if (!file->IsOpen() || !QFile::link(QString::fromStdString(Juv::PathOf(*file)), link))
        return false;
    m_files.append(file);
    return true;
}

} // namespace BackgroundProcessing
