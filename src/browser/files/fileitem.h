#pragma once

#include "framework/fileformat.h"

#include <QFileInfo>
#include <QHash>
#include <QList>
#include <QSharedPointer>
#include <QStringList>
#include <QVariant>

class CFileItem;
using CFileItemPtr = QSharedPointer<CFileItem>;
Q_DECLARE_METATYPE(CFileItemPtr)

/// What is known about a file. Dates are `QDateTime`s.
enum FileItemAttribute {
    faCompleteBaseName = 0,
    faFileName = 1,
    faSuffix = 2,
    faFileSize = 3, ///< bytes
    faLastModified = 4,
    faBirthTime = 5,
    faShootDateTime = 6,
    faDate = 7, ///< when it was taken, else when the file was created
    faIsoLevel = 8,
    faExposureTime = 9, ///< seconds
    faAperture = 10,
    faBodyMaker = 11,
    faSoftwareCreator = 12,
    faSourcePath = 14,
    faBuddy = 200,
    faContentChanged = 203, ///< only reported, never stored
    faPreviewFile = 205,    ///< the file that the thumbnail was made from
};

/// An item's place in a stack: a raw picture and the JPEG file that the camera made with it.
enum class StackState {
    Single,
    Leader, ///< the raw picture
    Stacked,
};

/// The key by which the browser compares the paths of files. It stays the same when the file or its
/// folder is deleted. Unlike `normalizedFilePath` it follows no links, and reads nothing.
QString pathKeyOf(const QFileInfo &file);

/// A file that a thumbnail can be made from.
struct PreviewFile
{
    QString path;
    Juv::FileFormat format = Juv::FileFormat::kNone;
};

/// One picture file of the browser, with all that is known about it.
///
/// A scanner's thread creates and fills it, then hands it over to the interface's thread for good.
class CFileItem
{
public:
    CFileItem(const QFileInfo &file, Juv::FileFormat format);

    /// Identifies the item as long as the program runs, even when its file is renamed.
    const QString &key() const { return m_key; }
    const QFileInfo &fileInfo() const { return m_file; }
    const QString &pathKey() const { return m_pathKey; }
    Juv::FileFormat format() const { return m_format; }
    bool isRaw() const;

    /// Invalid when it isn't known.
    QVariant attribute(FileItemAttribute number) const { return m_attributes.value(number); }
    void setAttribute(FileItemAttribute number, const QVariant &value);

    /// The file was renamed.
    void updateFileInfo(const QFileInfo &file);
    /// The file was read again, into another item. Key and buddy stay.
    void takeContent(const CFileItem &fresh);

    /// Null when the item isn't in a stack.
    CFileItemPtr buddy() const { return m_buddy.toStrongRef(); }
    void setBuddy(const CFileItemPtr &buddy) { m_buddy = buddy; }
    StackState stackState() const;
    /// Its own key, and that of its buddy.
    QStringList stackKeys() const;

    /// Best first: a raw picture is shown by its JPEG file.
    QList<PreviewFile> previewCandidates() const;
    /// The first candidate that exists.
    PreviewFile existingPreviewFile() const;

private:
    const QString m_key;
    QFileInfo m_file;
    QString m_pathKey;
    Juv::FileFormat m_format;
    QWeakPointer<CFileItem> m_buddy;
    QHash<FileItemAttribute, QVariant> m_attributes;
};
