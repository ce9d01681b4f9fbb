#include "filessource.h"

#include "utils/log.h"

#include <QDirIterator>

CDirFilesSource::CDirFilesSource(const QString &folder) : m_folder(folder) {}

CDirFilesSource::~CDirFilesSource() = default;

std::optional<QFileInfo> CDirFilesSource::next()
{
    if (!m_iterator) {
        if (!CHECK("CDirFilesSource::next", !m_folder.isEmpty()))
            return {};
        m_iterator = std::make_unique<QDirIterator>(m_folder, QDir::Files | QDir::NoSymLinks |
                                                                  QDir::NoDotAndDotDot);
    }
    if (!m_iterator->hasNext())
        return {};
    return m_iterator->nextFileInfo();
}

std::optional<QFileInfo> CFilesListSource::next()
{
    if (m_next >= m_paths.size())
        return {};
    return QFileInfo(m_paths[m_next++]);
}
