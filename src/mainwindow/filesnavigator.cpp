#include "filesnavigator.h"

#include "bridge/imageformats.h"
#include "browser/files/filedatamodel.h"

#include <QFileInfo>

namespace {

QString pathAt(const QAbstractItemModel &files, int row, int role)
{
    return files.index(row, 0).data(role).toString();
}

int rowOf(const QString &path, const QAbstractItemModel &files)
{
    const QString key = pathKeyOf(QFileInfo(path));
    for (int row = 0; row < files.rowCount(); ++row) {
        // A raw picture and its rendered companion share a row.
        for (const int role :
             {CFileDataModel::SourcePathRole, CFileDataModel::BuddyOrSourcePathRole}) {
            if (pathKeyOf(QFileInfo(pathAt(files, row, role))) == key)
                return row;
        }
    }
    return files.rowCount() > 0 ? 0 : -1;
}

QString neighbour(const QAbstractItemModel &files, int row, int step, const QStringList &passedOver)
{
    const int count = files.rowCount();
    for (int next = (row + step + count) % count; next != row;
         next = (next + step + count) % count) {
        const QString path = pathAt(files, next, CFileDataModel::SourcePathRole);
        const QFileInfo file(path);
        if (CeUtils::fileFormatOf(file, false) != Juv::FileFormat::kNone &&
            !passedOver.contains(pathKeyOf(file)))
            return path;
    }
    return {};
}

FileNeighbours neighboursOf(const QString &path, const QAbstractItemModel &files,
                            const QStringList &passedOver)
{
    const int row = path.isEmpty() ? -1 : rowOf(path, files);
    if (row < 0)
        return {};
    return {row, neighbour(files, row, -1, passedOver), neighbour(files, row, 1, passedOver)};
}

} // namespace

CMainWindowFilesNavigator::CMainWindowFilesNavigator(QAbstractItemModel &files, QObject *parent)
    : QObject(parent), m_files(files)
{
    const auto onChange = &CMainWindowFilesNavigator::onFilesChanged;
    connect(&files, &QAbstractItemModel::rowsInserted, this, onChange);
    connect(&files, &QAbstractItemModel::rowsRemoved, this, onChange);
    connect(&files, &QAbstractItemModel::layoutChanged, this, onChange);
    connect(&files, &QAbstractItemModel::modelReset, this, onChange);
}

void CMainWindowFilesNavigator::setCurrentFile(const QString &path)
{
    m_current = path;
    m_wasRemoved = false;
    onFilesChanged();
}

void CMainWindowFilesNavigator::passOver(const QString &path)
{
    m_passedOver.append(pathKeyOf(QFileInfo(path)));
    onFilesChanged();
}

QString CMainWindowFilesNavigator::counterText()
{
    return QStringLiteral("%1/%2").arg(neighbours().row + 1).arg(m_files.rowCount());
}

void CMainWindowFilesNavigator::onFileWillBeRemoved(const QFileInfo &file)
{
    if (m_current.isEmpty() || pathKeyOf(file) != pathKeyOf(QFileInfo(m_current)))
        return;
    neighbours();
    m_wasRemoved = true;
}

void CMainWindowFilesNavigator::onFilesChanged()
{
    m_isStale = true;
    emit neighboursChanged();
}

const FileNeighbours &CMainWindowFilesNavigator::neighbours()
{
    if (m_wasRemoved && QFileInfo::exists(m_current)) // it came back, or stayed after all
        m_wasRemoved = false;
    if (std::exchange(m_isStale, false) && !m_wasRemoved)
        m_neighbours = neighboursOf(m_current, m_files, m_passedOver);
    return m_neighbours;
}
