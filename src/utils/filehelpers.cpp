#include "filehelpers.h"

#include "log.h"
#include "platform/displayprofile.h"
#include "platform/filemanager.h"
#include "platform/silentshares.h"
#include "platform/volumes.h"
#include "waiting.h"

#include <QDateTime>
#include <QDesktopServices>
#include <QDir>
#include <QFile>
#include <QGuiApplication>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QStorageInfo>
#include <QTemporaryFile>
#include <QUrl>

#include <algorithm>
#include <filesystem>
#include <future>

#include <unistd.h>

namespace JUV_NAMESPACE {

namespace {

QString comparedText(const QFileInfo &file, FileCompareCondition condition)
{
    switch (condition) {
    case FileCompareCondition::FullPath:
        return QDir::cleanPath(file.filePath());
    case FileCompareCondition::PathAndBaseName:
        return QDir::cleanPath(file.path()) + '/' + file.completeBaseName();
    case FileCompareCondition::FileName:
        return file.fileName();
    case FileCompareCondition::BaseName:
        return file.completeBaseName();
    }
    return {};
}

// A name that Windows keeps for a device, alone or as the end of a path.
bool isReservedName(const QString &text)
{
    static const QRegularExpression s_reserved("(^|[/\\\\])(CON|PRN|AUX|NUL|COM[1-9]|LPT[1-9])$",
                                               QRegularExpression::CaseInsensitiveOption);
    return s_reserved.match(text).hasMatch();
}

QFileInfoList entriesOf(const QString &folder)
{
    return QDir(folder).entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::System |
                                      QDir::NoDotAndDotDot);
}

} // namespace

QString normalizedFilePath(const QString &path)
{
    if (path.isEmpty())
        return {};
    const QFileInfo file(path);
    if (!mayTouch(path))
        return QDir::cleanPath(file.absoluteFilePath());
    if (file.isDir())
        return file.canonicalFilePath();
    // Only the folder is resolved: deleted files keep their key, and so do links without a target.
    return QDir::cleanPath(normalizedFilePath(file.absolutePath()) + '/' + file.fileName());
}

bool isEqualFileOrDirNames(const QFileInfo &first, const QFileInfo &second,
                           FileCompareCondition condition)
{
    return comparedText(first, condition) == comparedText(second, condition);
}

bool isNameInFolder(const QString &name)
{
    return !name.isEmpty() && name != "." && name != ".." && !name.contains('/') &&
           !name.contains(QChar::Null);
}

bool validateFileName(const QString &name, bool isPath)
{
    constexpr int kLongestPath = 32766;
    constexpr int kLongestPart = 255; // in bytes, as file systems count
    const QString text = QDir::cleanPath(name);
    if (text.isEmpty() || text.size() > kLongestPath || text.contains(".."))
        return false;
    const QStringList parts = text.split('/');
    if (std::any_of(parts.begin(), parts.end(),
                    [](const QString &part) { return part.toUtf8().size() > kLongestPart; }))
        return false;
    static const QRegularExpression s_forbiddenInPath("[<>\"|?*]");
    static const QRegularExpression s_forbiddenInName("[<>\"|?*:/\\\\]");
    return !text.contains(isPath ? s_forbiddenInPath : s_forbiddenInName) && !isReservedName(text);
}

/// Deletes the original once the copy is complete, unless somebody has written to it meanwhile.
static bool moveByCopying(const std::filesystem::path &file, const std::filesystem::path &copy)
{
    namespace fs = std::filesystem;
    try {
        const fs::file_time_type time = fs::last_write_time(file);
        fs::copy(file, copy, fs::copy_options::copy_symlinks);
        if (!fs::is_symlink(file))
            fs::last_write_time(copy, time);
        if (fs::last_write_time(file) == time) {
            fs::remove(file);
            return true;
        }
    } catch (const fs::filesystem_error &) {
    }
    std::error_code ignored;
    fs::remove(copy, ignored);
    return false;
}

/// For a file on a volume that can't have a trash.
static bool copyToTrash(const QFileInfo &file, const QDir &trash)
{
    if (!QFileInfo(file.path()).isWritable())
        return false;
    // Records for the desktop where the file was, and removes itself unless the file is moved.
    QTemporaryFile info(trash.filePath("info/XXXXXX." + file.suffix() + ".trashinfo"));
    const QByteArray path = QFile::encodeName(file.absoluteFilePath()).toPercentEncoding("/");
    const QByteArray time = QDateTime::currentDateTime().toString(Qt::ISODate).toLatin1();
    if (!info.open() ||
        info.write("[Trash Info]\nPath=" + path + "\nDeletionDate=" + time + '\n') < 0 ||
        !info.flush())
        return false;
    const QString name = QFileInfo(info.fileName()).completeBaseName();
    const bool isMoved =
        moveByCopying(QFile::encodeName(file.filePath()).toStdString(),
                      QFile::encodeName(trash.filePath("files/" + name)).toStdString());
    info.setAutoRemove(!isMoved);
    return isMoved;
}

/// Processes events until the work in the background is done.
template <typename Result>
static Result wait(std::future<Result> work, bool excludeUserInput)
{
    const auto isDone = [&] {
        return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    waitNonBlocking(isDone, excludeUserInput);
    return work.get();
}

/// Where Qt 6.4 can't record what it moves, it tries for ever: on a write-protected card, and when
/// the name is too long.
static bool canRecord(const QString &trash, const QString &fileName)
{
    if (!QFileInfo::exists(trash + "/info"))
        return true; // Qt makes it, or takes another trash
    QFile probe(trash + "/info/" + fileName + "-0001.trashtest"); // as long as the longest record
    return probe.open(QIODevice::WriteOnly) && probe.remove();
}

ErrorCodes moveFileToTrash(const QString &filePath)
{
    if (!mayTouch(filePath))
        return ErrorCodes::Failed;
    // When Qt can't make this folder, it moves the file into the working directory.
    const QString trash =
        QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + "/Trash";
    for (const char *part : {"/files", "/info"}) {
        if (!QDir().mkpath(trash + part) || !QFileInfo(trash + part).isWritable())
            return ErrorCodes::Failed;
    }
    const QString name = QFileInfo(filePath).fileName();
    const QString trashOfDisk = QStorageInfo(filePath).rootPath() + "/.Trash";
    const QString user = QString::number(getuid());
    if (canRecord(trash, name) && canRecord(trashOfDisk + '/' + user, name) &&
        canRecord(trashOfDisk + '-' + user, name) && QFile::moveToTrash(filePath))
        return ErrorCodes::NoError;
    const bool isCopied =
        wait(std::async(std::launch::async, copyToTrash, QFileInfo(filePath), QDir(trash)), false);
    return isCopied ? ErrorCodes::NoError : ErrorCodes::Failed;
}

bool renameFile(const QString &oldPath, const QString &newPath)
{
    return QDir().rename(QDir::cleanPath(oldPath), QDir::cleanPath(newPath));
}

static bool emptyFolder(const QFileInfoList &entries)
{
    return std::all_of(entries.begin(), entries.end(), [](const QFileInfo &entry) {
        return entry.isDir() && !entry.isSymLink() ? emptyFolder(entriesOf(entry.filePath()))
                                                   : QFile::remove(entry.filePath());
    });
}

bool removeDirectoryContent(const QDir &folder)
{
    const QFileInfoList entries = entriesOf(folder.absolutePath());
    return !entries.isEmpty() && emptyFolder(entries);
}

QString localPathOf(const QUrl &url)
{
    if (url.isLocalFile())
        return url.toLocalFile();
    const QScopeGuard restore(&QGuiApplication::restoreOverrideCursor);
    QGuiApplication::setOverrideCursor(Qt::WaitCursor);
    const QString path = wait(std::async(std::launch::async, mountRemoteFile, url), true);
    return path.isEmpty() ? url.toDisplayString() : path;
}

void selectFilesInShell(const QString &folder, const QStringList &files)
{
    if (!isFolder(folder))
        return;
    QStringList present;
    std::copy_if(files.begin(), files.end(), std::back_inserter(present),
                 [](const QString &file) { return QFile::exists(file); });
    if (present.isEmpty() || showInFileManager(present))
        return;
    CHECK("JUV_NAMESPACE::selectFilesInShell",
          QDesktopServices::openUrl(QUrl::fromLocalFile(folder)));
}

bool isRemoteFileSystem(const QString &rootPath)
{
    return isRemoteVolume(rootPath);
}

qint64 availableDiskSpace(const QString &path)
{
    return QStorageInfo(path).bytesAvailable();
}

std::string getIccProfileFilePathFromSystem(const QScreen *screen)
{
    if (!screen)
        screen = QGuiApplication::primaryScreen();
    return screen ? displayProfilePath(*screen).toStdString() : std::string();
}

} // namespace JUV_NAMESPACE
