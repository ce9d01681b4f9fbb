#include "filedatamodelproxy.h"

#include "filedatamodel.h"
#include "utils/settings.h"

#include <QDateTime>

using namespace JUV_NAMESPACE;
using Role = CFileDataModel::DataRole;

namespace {

const QString kSortOrderKey = "SettingsNameFileBrowserSortOrder";

const CFileItem &itemOf(const QModelIndex &index)
{
    return *index.data(Role::FileItemRole).value<CFileItemPtr>();
}

/// JPEG files first, then single raw pictures, stacks, and TIFF files.
int typeRank(const CFileItem &item)
{
    if (item.stackState() != StackState::Single)
        return 2;
    if (item.format() == Juv::FileFormat::kJpeg)
        return 0;
    return item.format() == Juv::FileFormat::kTiff ? 3 : 1;
}

int compareNames(const CFileItem &a, const CFileItem &b)
{
    const auto text = [](const CFileItem &item, FileItemAttribute attribute) {
        return item.attribute(attribute).toString();
    };
    const int difference =
        text(a, faCompleteBaseName).compare(text(b, faCompleteBaseName), Qt::CaseInsensitive);
    // Otherwise equal names would be in the order in which they were found.
    return difference ? difference : text(a, faFileName).compare(text(b, faFileName));
}

int compareDates(const CFileItem &a, const CFileItem &b, FileItemAttribute attribute)
{
    const QDateTime first = a.attribute(attribute).toDateTime();
    const QDateTime second = b.attribute(attribute).toDateTime();
    if (first == second)
        return compareNames(a, b);
    return first < second ? -1 : 1;
}

int compareTypes(const CFileItem &a, const CFileItem &b)
{
    if (const int difference = typeRank(a) - typeRank(b))
        return difference;
    return a.format() == b.format() ? compareNames(a, b) : compareDates(a, b, faDate);
}

int compareItems(const CFileItem &a, const CFileItem &b, int order)
{
    if (order & CImageBrowserSortModel::SortByShootingDate)
        return compareDates(a, b, faDate);
    if (order & CImageBrowserSortModel::SortByModificationDate)
        return compareDates(a, b, faLastModified);
    if (order & CImageBrowserSortModel::SortByFileType)
        return compareTypes(a, b);
    return compareNames(a, b);
}

} // namespace

CFileDataModelProxyFilter::CFileDataModelProxyFilter(QObject *parent)
    : QSortFilterProxyModel(parent)
{
    sort(0);
}

bool CFileDataModelProxyFilter::filterAcceptsRow(int sourceRow,
                                                 const QModelIndex &sourceParent) const
{
    const QModelIndex index = sourceModel()->index(sourceRow, 0, sourceParent);
    return itemOf(index).stackState() != StackState::Stacked;
}

CImageBrowserSortModel::CImageBrowserSortModel(QObject *parent)
    : CFileDataModelProxyFilter(parent), m_order(sortOrderFromSettings())
{
}

int CImageBrowserSortModel::sortOrderFromSettings()
{
    return CSettings().value(kSortOrderKey, SortAlphabetical | SortAscending).toInt();
}

void CImageBrowserSortModel::setSortOrder(int order)
{
    if (order == m_order)
        return;
    m_order = order;
    CSettings().setValue(kSortOrderKey, order);
    invalidate();
}

bool CImageBrowserSortModel::lessThan(const QModelIndex &left, const QModelIndex &right) const
{
    const int difference = compareItems(itemOf(left), itemOf(right), m_order);
    return m_order & SortDescending ? difference > 0 : difference < 0;
}

CRecentFilesSortModel::CRecentFilesSortModel(QObject *parent) : CFileDataModelProxyFilter(parent) {}

void CRecentFilesSortModel::setRecentFiles(const QStringList &files)
{
    QHash<QString, int> positions;
    for (qsizetype i = files.size() - 1; i >= 0; --i) // so that the first of equal ones counts
        positions.insert(pathKeyOf(QFileInfo(files[i])), i);
    if (positions == m_positions)
        return;
    m_positions = positions;
    invalidate();
}

int CRecentFilesSortModel::position(const QModelIndex &index) const
{
    return m_positions.value(itemOf(index).pathKey(), -1);
}

bool CRecentFilesSortModel::lessThan(const QModelIndex &left, const QModelIndex &right) const
{
    return position(left) < position(right);
}
