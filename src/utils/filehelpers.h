#pragma once

#include <QString>
#include <QStringList>

#include <string>

class QDir;
class QFileInfo;
class QScreen;
class QUrl;

namespace JUV_NAMESPACE {

/// A key to compare paths by: two paths of one file give the same text, also when one goes through
/// a link to its folder. That reads the disk; the browser, with its thousands of files, has
/// `pathKeyOf`. Letter case counts, except where only suffixes are compared.
QString normalizedFilePath(const QString &path);

enum class FileCompareCondition { FullPath, PathAndBaseName, FileName, BaseName };
bool isEqualFileOrDirNames(const QFileInfo &first, const QFileInfo &second,
                           FileCompareCondition condition);

/// Whether the text names something inside a folder, and can't lead out of it.
bool isNameInFolder(const QString &name);
/// Whether a file can be given this name on all systems that pictures are exchanged with.
bool validateFileName(const QString &name, bool isPath);

enum class ErrorCodes { NoError, TrashNotFound, Failed };
/// Never deletes for good. Processes events while the file has to be copied from another volume.
ErrorCodes moveFileToTrash(const QString &filePath);
/// Fails when there is a file of the new name.
bool renameFile(const QString &oldPath, const QString &newPath);
/// Removes all files below the folder and leaves the folders. Links are removed, not followed.
bool removeDirectoryContent(const QDir &folder);

/// The local path of a file that the desktop shows or drags, also of one in the network. Processes
/// events, though no input, until that is mounted. Returns the address when it can't be.
QString localPathOf(const QUrl &url);

/// Opens the file manager on the folder, with these files selected.
void selectFilesInShell(const QString &folder, const QStringList &files);

/// Takes the root of a volume; true also when there is none.
bool isRemoteFileSystem(const QString &rootPath);
qint64 availableDiskSpace(const QString &path);

/// The colour profile of the screen, or of the primary one; empty when the system knows none.
std::string getIccProfileFilePathFromSystem(const QScreen *screen = nullptr);

} // namespace JUV_NAMESPACE
