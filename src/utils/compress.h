#pragma once

class QDir;
class QFileInfo;

namespace JUV_NAMESPACE {

/// Packs all files below the folder into a zip archive, which replaces an older one.
/// False when there was no file, or one could not be packed; then nothing has changed.
bool CompressDir(const QDir &folder, const QFileInfo &archive);
/// Packs the folder, then deletes what was packed. The folders stay.
bool CompressDirAndClearContent(const QDir &folder, const QFileInfo &archive);
/// Unpacks all files, over existing ones. Refuses entries that would land outside the folder.
bool DecompressFiles(const QFileInfo &archive, const QDir &folder);

} // namespace JUV_NAMESPACE
