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

/// The first picture that can be opened, of `count` rows from `row` on. Wraps around at the ends.
QString firstPicture(const QAbstractItemModel &files, int row, int step, int count,
                     const QStringList &passedOver)
{
    const int rows = files.rowCount();
    for (; count > 0; --count, row += step) {
        const QString path = pathAt(files, (row + rows) % rows, CFileDataModel::SourcePathRole);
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
    connect(&files, &Model::dataChanged, this, &CMainWindowFilesNavigator::onRowsChanged);
    connect(&files, &Model::rowsAboutToBeRemoved, this,
            &CMainWindowFilesNavigator::onRowsAboutToBeRemoved);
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
    m_row = QModelIndex();
    m_wasListed = false;
    lookAt(0, m_files.rowCount() - 1);
    emit neighboursChanged();
}

void CMainWindowFilesNavigator::passOver(const QString &path)
{
    m_passedOver.append(pathKeyOf(QFileInfo(path)));
    emit neighboursChanged();
}

QString CMainWindowFilesNavigator::counterText() const
{
    return QStringLiteral("%1/%2").arg(neighbours().row + 1).arg(m_files.rowCount());
}

bool CMainWindowFilesNavigator::isListed() const
{
    return m_row.isValid() && isRowOf(m_current, m_files, m_row.row());
}

void CMainWindowFilesNavigator::lookAt(int first, int last)
{
    if (m_current.isEmpty() || isListed())
        return;
    for (int row = first; row <= last; ++row) {
        if (isRowOf(m_current, m_files, row)) {
            m_row = m_files.index(row, 0);
            m_wasListed = true;
            m_change.start();
            return;
        }
    }
}

void CMainWindowFilesNavigator::onRowsChanged(const QModelIndex &first, const QModelIndex &last,
                                              const QList<int> &roles)
{
    if (!roles.isEmpty())
        return; // only their thumbnails were loaded
    for (int row = first.row(); row <= last.row(); ++row)
        m_passedOver.removeAll(pathAt(m_files, row, CFileDataModel::SourcePathRole));
    lookAt(first.row(), last.row()); // a raw picture may have got its companion
}

void CMainWindowFilesNavigator::onRowsAboutToBeRemoved(const QModelIndex &, int first, int last)
{
    if (m_row.isValid() && m_row.row() >= first && m_row.row() <= last)
        m_row = m_files.index(last + 1 < m_files.rowCount() ? last + 1 : 0, 0);
}

FileNeighbours CMainWindowFilesNavigator::neighbours() const
{
    const int rows = m_files.rowCount();
    if (m_current.isEmpty() || rows == 0)
        return {};
    const int row = m_row.isValid() ? m_row.row() : 0;
    const bool wasRemoved = m_wasListed && !isListed(); // then this is the next one's row
    const int next = wasRemoved ? row : row + 1;
    const int others = wasRemoved ? rows : rows - 1;
    return {row, firstPicture(m_files, row - 1, -1, others, m_passedOver),
            firstPicture(m_files, next, 1, others, m_passedOver)};
}
