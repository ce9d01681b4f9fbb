#pragma once

#include <QHash>
#include <QSortFilterProxyModel>

/// Sorts the pictures of a `CFileDataModel`, and shows each stack as its raw picture alone.
class CFileDataModelProxyFilter : public QSortFilterProxyModel
{
    Q_OBJECT

protected:
    explicit CFileDataModelProxyFilter(QObject *parent);
    bool filterAcceptsRow(int sourceRow, const QModelIndex &sourceParent) const override;
};

/// In the order that the user chose, which the settings keep.
class CImageBrowserSortModel : public CFileDataModelProxyFilter
{
    Q_OBJECT

public:
    /// A sort order combines one criterion with one direction.
    enum SortType {
        SortByShootingDate = 1,
        SortByModificationDate = 2,
        SortAlphabetical = 4,
        SortByFileType = 8,
        SortAscending = 16,
        SortDescending = 32,
    };

    explicit CImageBrowserSortModel(QObject *parent);

    static int sortOrderFromSettings();
    void setSortOrder(int order);

protected:
    bool lessThan(const QModelIndex &left, const QModelIndex &right) const override;

private:
    int m_order;
};

/// In the order of the list of recent files. Files that aren't in it come first.
class CRecentFilesSortModel : public CFileDataModelProxyFilter
{
    Q_OBJECT

public:
    explicit CRecentFilesSortModel(QObject *parent);
    void setRecentFiles(const QStringList &files);

protected:
    bool lessThan(const QModelIndex &left, const QModelIndex &right) const override;

private:
    int position(const QModelIndex &index) const;

    QHash<QString, int> m_positions; // by the keys of the paths
};
