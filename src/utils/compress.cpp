#include "compress.h"

#include "filehelpers.h"
#include "log.h"

#include <QDateTime>
#include <QDir>
#include <QDirIterator>
#include <QTemporaryFile>

#include <unzip.h>
#include <zip.h>

#include <algorithm>
#include <array>
#include <cstdio>

namespace JUV_NAMESPACE {

namespace {

constexpr char kZip[] = "ZipMod::addToZipFile";
constexpr char kUnzip[] = "UnZipMod::extractZipArchive";
constexpr int kUtf8Names = 0x800;
constexpr qint64 kLargestPlainFile = 0xFFFFFFFE;

bool fail(const char *function, const QString &reason)
{
    writeLog('E', function, reason);
    return false;
}

// Only files, by paths relative to the folder: links could lead out of it.
QStringList filesToPack(const QDir &folder, const QFileInfo &archive)
{
    const QString older = normalizedFilePath(archive.absoluteFilePath());
    QStringList files;
    QDirIterator entry(folder.absolutePath(), QDir::Files | QDir::NoSymLinks,
                       QDirIterator::Subdirectories);
    while (entry.hasNext()) {
        if (const QString path = entry.next(); normalizedFilePath(path) != older)
            files += folder.relativeFilePath(path);
    }
    return files;
}

// Zip counts years from 1980, and seconds in twos.
uLong dosDate(const QDateTime &written)
{
    const QDate date = written.date();
    const QTime time = written.time();
    if (date.year() < 1980)
        return 0;
    return uLong(date.year() - 1980) << 25 | date.month() << 21 | date.day() << 16 |
           time.hour() << 11 | time.minute() << 5 | time.second() / 2;
}

bool copyIntoEntry(QFile &file, zipFile zip)
{
    std::array<char, 16384> buffer;
    qint64 size;
    while ((size = file.read(buffer.data(), buffer.size())) > 0) {
        if (zipWriteInFileInZip(zip, buffer.data(), unsigned(size)) != ZIP_OK)
            return fail(kZip, "Error writing zipfile: " + file.fileName());
    }
    return size == 0 || fail(kZip, "Error reading: " + file.fileName());
}

bool addFile(zipFile zip, const QDir &folder, const QString &name)
{
    QFile file(folder.absoluteFilePath(name));
    if (!file.open(QIODevice::ReadOnly))
        return fail(kZip, "Error opening for reading: " + file.fileName());
    zip_fileinfo info = {};
    info.dosDate = dosDate(QFileInfo(file).lastModified());
    if (zipOpenNewFileInZip4_64(zip, name.toUtf8(), &info, nullptr, 0, nullptr, 0, nullptr,
                                Z_DEFLATED, Z_BEST_COMPRESSION, 0, -MAX_WBITS, DEF_MEM_LEVEL,
                                Z_DEFAULT_STRATEGY, nullptr, 0, 0, kUtf8Names,
                                file.size() > kLargestPlainFile) != ZIP_OK)
        return fail(kZip, "Error opening zipfile: " + name);
    const bool copied = copyIntoEntry(file, zip);
    if (zipCloseFileInZip(zip) != ZIP_OK)
        return fail(kZip, "Error closing zipfile: " + file.fileName());
    return copied;
}

bool writeArchive(const QString &path, const QDir &folder, const QStringList &files)
{
    const zipFile zip = zipOpen64(QFile::encodeName(path).constData(), APPEND_STATUS_CREATE);
    if (!zip)
        return fail(kZip, "Error opening zip file: " + path);
    const bool added = std::all_of(files.begin(), files.end(),
                                   [&](const QString &name) { return addFile(zip, folder, name); });
    if (zipClose(zip, nullptr) != ZIP_OK)
        return fail(kZip, "Error in closing: " + path);
    return added;
}

// Returns the files that were packed, none on failure.
QStringList doCompressDir(const QDir &folder, const QFileInfo &archive)
{
    const char *function = "JUV_NAMESPACE::doCompressDir";
    writeLog('D', function, "Try to compress all files in folder: " + folder.absolutePath());
    const QStringList files = filesToPack(folder, archive);
    if (!CHECK(function, !files.isEmpty(), "No files to compress"))
        return {};

    // An older archive stays until the new one is whole.
    const QString path = archive.absoluteFilePath();
    QTemporaryFile unfinished(path + ".XXXXXX");
    if (!unfinished.open()) {
        fail(kZip, "Error opening zip file: " + path);
        return {};
    }
    writeLog('I', kZip, "Creating zip file: " + path);
    if (!writeArchive(unfinished.fileName(), folder, files))
        return {};
    if (std::rename(QFile::encodeName(unfinished.fileName()), QFile::encodeName(path)) != 0) {
        fail(kZip, "Error in closing: " + path);
        return {};
    }
    unfinished.setAutoRemove(false);
    return files;
}

bool isInside(const QString &entryName)
{
    return !entryName.startsWith('/') && !entryName.contains('\\') &&
           !entryName.split('/').contains("..");
}

bool copyFromEntry(unzFile zip, QFile &file, qint64 fullSize)
{
    std::array<char, 8192> buffer;
    int size;
    while ((size = unzReadCurrentFile(zip, buffer.data(), buffer.size())) > 0) {
        if (file.write(buffer.data(), size) != size)
            return fail(kUnzip, "Error in writing extracted file: " + file.fileName());
    }
    if (size < 0)
        return fail(kUnzip, QString("Error with zipfile in unzReadCurrentFile: %1").arg(size));
    // The checksum is only compared when all data has been read.
    if (!file.flush() || file.size() != fullSize)
        return fail(kUnzip, "Error in writing extracted file: " + file.fileName());
    return true;
}

void setTime(QFile &file, const tm_unz &written)
{
    const QDate date(written.tm_year, written.tm_mon + 1, written.tm_mday);
    const QTime time(written.tm_hour, written.tm_min, written.tm_sec);
    if (date.isValid() && time.isValid())
        file.setFileTime(QDateTime(date, time), QFile::FileModificationTime);
}

bool extractFile(unzFile zip, const QString &path, const unz_file_info64 &info)
{
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly))
        return fail(kUnzip, "Error opening file: " + path);
    if (const int error = unzOpenCurrentFile(zip); error != UNZ_OK)
        return fail(kUnzip,
                    QString("Error with zipfile in unzOpenCurrentFilePassword: %1").arg(error));
    const bool copied = copyFromEntry(zip, file, qint64(info.uncompressed_size));
    setTime(file, info.tmu_date);
    if (const int error = unzCloseCurrentFile(zip); error != UNZ_OK && copied)
        return fail(kUnzip, QString("Error with zipfile in unzCloseCurrentFile: %1").arg(error));
    return copied;
}

bool extractEntry(unzFile zip, const QDir &folder)
{
    unz_file_info64 info = {};
    int error = unzGetCurrentFileInfo64(zip, &info, nullptr, 0, nullptr, 0, nullptr, 0);
    QByteArray encoded(qsizetype(info.size_filename), '\0');
    if (error == UNZ_OK)
        error = unzGetCurrentFileInfo64(zip, &info, encoded.data(), info.size_filename, nullptr, 0,
                                        nullptr, 0);
    if (error != UNZ_OK)
        return fail(kUnzip, QString("Error with zipfile in unzGetCurrentFileInfo: %1").arg(error));

    const QString name = QString::fromUtf8(encoded);
    if (!isInside(name))
        return fail(kUnzip, "Entry lies outside the folder: " + name);
    const QString path = folder.absoluteFilePath(name);
    const QString parent = QFileInfo(path).path(); // of "a/" that is "a" itself
    if (!QDir().mkpath(parent))
        return fail(kUnzip, "Cannot create directory: " + parent);
    return name.endsWith('/') || extractFile(zip, path, info);
}

bool extractAll(unzFile zip, const QDir &folder)
{
    unz_global_info64 archive = {};
    unzGetGlobalInfo64(zip, &archive);
    for (ZPOS64_T i = 0; i < archive.number_entry; ++i) {
        const int error = i == 0 ? UNZ_OK : unzGoToNextFile(zip);
        if (error != UNZ_OK)
            return fail(kUnzip, QString("Error with zipfile in unzGoToNextFile: %1").arg(error));
        if (!extractEntry(zip, folder))
            return false;
    }
    return true;
}

} // namespace

bool CompressDir(const QDir &folder, const QFileInfo &archive)
{
    return !doCompressDir(folder, archive).isEmpty();
}

bool CompressDirAndClearContent(const QDir &folder, const QFileInfo &archive)
{
    const char *function = "JUV_NAMESPACE::CompressDirAndClearContent";
    const QStringList packed = doCompressDir(folder, archive);
    writeLog('D', function, "delete all compressed files in folder: " + folder.absolutePath());
    for (const QString &name : packed) {
        const QString path = folder.absoluteFilePath(name);
        if (!QFile::remove(path))
            writeLog('W', function, "Cannot remove item: \"" + path + '"');
    }
    return !packed.isEmpty();
}

bool DecompressFiles(const QFileInfo &archive, const QDir &folder)
{
    const QString path = archive.absoluteFilePath();
    const unzFile zip = unzOpen64(QFile::encodeName(path).constData());
    if (!zip)
        return fail(kUnzip, "Cannot open file: " + path);
    const bool extracted = extractAll(zip, folder);
    unzClose(zip);
    return extracted;
}

} // namespace JUV_NAMESPACE
