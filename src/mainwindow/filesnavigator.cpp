#include "filesnavigator.h"

#include "bridge/imageformats.h"
#include "browser/files/filedatamodel.h"

#include <QFileInfo>

namespace {

QString pathAt(const QAbstractItemModel &files, int row, int role)
{
    return files.index(row, 0).data(role).toString();
}

bool isRowOf(const QString &key, const QAbstractItemModel &files, int row)
{
    // A raw picture and its rendered companion share a row.
    return pathAt(files, row, CFileDataModel::SourcePathRole) == key ||
           pathAt(files, row, CFileDataModel::BuddyOrSourcePathRole) == key;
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

} // namespace

CMainWindowFilesNavigator::CMainWindowFilesNavigator(QAbstractItemModel &files, QObject *parent)
    : QObject(parent), m_files(files)
{
    using Model = QAbstractItemModel;
    connect(&files, &Model::rowsInserted, this,
            [this](const QModelIndex &, int first, int last) { lookAt(first, last); });
    connect(&files, &Model::dataChanged, this,
            [this](const QModelIndex &first, const QModelIndex &last) {
                lookAt(first.row(), last.row()); // a companion may have come to its raw picture
            });
    connect(&files, &Model::modelReset, this, [this] { lookAt(0, m_files.rowCount() - 1); });

    const auto startChange = qOverload<>(&QTimer::start);
    connect(&files, &Model::rowsInserted, &m_change, startChange);
    connect(&files, &Model::rowsRemoved, &m_change, startChange);
    connect(&files, &Model::layoutChanged, &m_change, startChange);
    connect(&files, &Model::modelReset, &m_change, startChange);
    connect(&m_change, &QTimer::timeout, this, &CMainWindowFilesNavigator::neighboursChanged);
}

void CMainWindowFilesNavigator::setCurrentFile(const QString &path)
{
    m_current = path.isEmpty() ? QString() : pathKeyOf(QFileInfo(path));
    m_lastNeighbours.reset();
    m_row = QModelIndex();
    lookAt(0, m_files.rowCount() - 1);
    emit neighboursChanged();
}

void CMainWindowFilesNavigator::passOver(const QString &path)
{
    m_passedOver.append(pathKeyOf(QFileInfo(path)));
    emit neighboursChanged();
}

QString CMainWindowFilesNavigator::counterText()
{
    return QStringLiteral("%1/%2").arg(neighbours().row + 1).arg(m_files.rowCount());
}

void CMainWindowFilesNavigator::onFileWillBeRemoved(const QFileInfo &file)
{
    if (!m_current.isEmpty() && pathKeyOf(file) == m_current)
        m_lastNeighbours = neighbours();
}

void CMainWindowFilesNavigator::lookAt(int first, int last)
{
    if (m_current.isEmpty() || m_row.isValid())
        return;
    for (int row = first; row <= last; ++row) {
        if (isRowOf(m_current, m_files, row)) {
            m_row = m_files.index(row, 0);
            m_change.start();
            return;
        }
    }
}

FileNeighbours CMainWindowFilesNavigator::neighbours()
{
    if (m_lastNeighbours && QFileInfo::exists(m_current)) // it came back, or stayed after all
        m_lastNeighbours.reset();
    if (m_lastNeighbours)
        return *m_lastNeighbours;
    if (m_current.isEmpty() || m_files.rowCount() == 0)
        return {};
    const int row = m_row.isValid() ? m_row.row() : 0;
    return {row, neighbour(m_files, row, -1, m_passedOver),
            neighbour(m_files, row, 1, m_passedOver)};
}
