#include "filessource.h"

#include "bridge/imageformats.h"
#include "utils/log.h"

#include <QDirIterator>

#include <filesystem>

CDirFilesSource::CDirFilesSource(const QString &folder) : m_folder(folder) {}

CDirFilesSource::~CDirFilesSource() = default;

std::optional<QFileInfo> CDirFilesSource::next()
{
    if (!m_iterator) {
        if (!CHECK("CDirFilesSource::next", !m_folder.isEmpty()))
            return {};
        m_iterator = std::make_unique<QDirIterator>(m_folder, QDir::Files);
    }
    if (!m_iterator->hasNext())
        return {};
    return m_iterator->nextFileInfo();
}

bool hasPicturesWithForeignNames(const QString &folder)
{
    std::error_code error;
    std::filesystem::directory_iterator entry(folder.toStdString(), error);
    for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error)) {
        const std::string bytes = entry->path().filename().string();
        const QString name = QString::fromStdString(bytes);
        if (name.toStdString() != bytes &&
            CeUtils::fileFormatOf(QFileInfo(name), false) != Juv::FileFormat::kNone)
            return true;
    }
    return false;
}

std::optional<QFileInfo> CFilesListSource::next()
{
    if (m_next >= m_paths.size())
        return {};
    return QFileInfo(m_paths[m_next++]);
}
