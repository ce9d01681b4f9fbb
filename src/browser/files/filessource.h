#pragma once

#include <QFileInfo>
#include <QStringList>

#include <memory>
#include <optional>

class QDirIterator;

/// Gives a scanner the files to look at, one by one, on the scanner's thread.
class IFilesSource
{
public:
    virtual ~IFilesSource() = default;
    /// Nothing when there is no further file.
    virtual std::optional<QFileInfo> next() = 0;
};

/// The files of a folder, without hidden ones and sub-folders.
class CDirFilesSource : public IFilesSource
{
public:
    explicit CDirFilesSource(const QString &folder);
    ~CDirFilesSource() override;
    std::optional<QFileInfo> next() override;

private:
    const QString m_folder;
    std::unique_ptr<QDirIterator> m_iterator;
};

/// Whether the folder holds pictures that `CDirFilesSource` skips, because their names aren't
/// UTF-8: Qt can't open such files.
bool hasPicturesWithForeignNames(const QString &folder);

/// The files of a list, whether they exist or not.
class CFilesListSource : public IFilesSource
{
public:
    explicit CFilesListSource(const QStringList &paths) : m_paths(paths) {}
    std::optional<QFileInfo> next() override;

private:
    const QStringList m_paths;
    qsizetype m_next = 0;
};
