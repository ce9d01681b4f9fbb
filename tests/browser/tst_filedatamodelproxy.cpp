#include "browser/files/filedatamodel.h"
#include "browser/files/filedatamodelproxy.h"
#include "photofolder.h"
#include "support/testsuite.h"
#include "utils/settings.h"

#include <QStandardItemModel>
#include <QTest>

using Juv::FileFormat;
using SortModel = CImageBrowserSortModel;

class TestFileDataModelProxy : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void sorting_data();
    void sorting();
    void theOrderIsKept();
    void recentFilesKeepTheirOrder();

private:
    CFileItemPtr add(const QString &name, FileFormat format, int shot, int modified);
    QStringList namesIn(const QAbstractItemModel &model) const;

    QStandardItemModel m_files;
    QList<CFileItemPtr> m_items;
};

static QDateTime day(int number)
{
    return QDateTime(QDate(2026, 1, number), QTime(12, 0));
}

CFileItemPtr TestFileDataModelProxy::add(const QString &name, FileFormat format, int shot,
                                         int modified)
{
    const auto item = CFileItemPtr::create(QFileInfo("/p/" + name), format);
    item->setAttribute(faDate, day(shot));
    item->setAttribute(faLastModified, day(modified));
    auto *const row = new QStandardItem(name);
    row->setData(QVariant::fromValue(item), CFileDataModel::FileItemRole);
    m_files.appendRow(row);
    m_items << item;
    return item;
}

QStringList TestFileDataModelProxy::namesIn(const QAbstractItemModel &model) const
{
    QStringList names;
    for (int row = 0; row < model.rowCount(); ++row)
        names << model.index(row, 0).data().toString();
    return names;
}

void TestFileDataModelProxy::init()
{
    m_files.clear();
    m_items.clear();
    add("b.jpg", FileFormat::kJpeg, 1, 9);
    add("c.tif", FileFormat::kTiff, 2, 8);
    add("a.jpg", FileFormat::kJpeg, 2, 7);
    add("A.jpg", FileFormat::kJpeg, 2, 7);
    add("e.nef", FileFormat::kNef, 3, 6);
    const CFileItemPtr raw = add("d.nef", FileFormat::kNef, 4, 5);
    const CFileItemPtr stacked = add("d.jpg", FileFormat::kJpeg, 4, 5);
    raw->setBuddy(stacked);
    stacked->setBuddy(raw);
}

void TestFileDataModelProxy::sorting_data()
{
    QTest::addColumn<int>("order");
    QTest::addColumn<QString>("names");

    QTest::newRow("name") << int(SortModel::SortAlphabetical | SortModel::SortAscending)
                          << "A.jpg a.jpg b.jpg c.tif d.nef e.nef";
    QTest::newRow("name, backwards") << int(SortModel::SortAlphabetical | SortModel::SortDescending)
                                     << "e.nef d.nef c.tif b.jpg a.jpg A.jpg";
    QTest::newRow("shot") << int(SortModel::SortByShootingDate)
                          << "b.jpg A.jpg a.jpg c.tif e.nef d.nef";
    QTest::newRow("modified") << int(SortModel::SortByModificationDate)
                              << "d.nef e.nef A.jpg a.jpg c.tif b.jpg";
    QTest::newRow("type") << int(SortModel::SortByFileType)
                          << "A.jpg a.jpg b.jpg e.nef d.nef c.tif";
    QTest::newRow("unknown") << 0 << "A.jpg a.jpg b.jpg c.tif d.nef e.nef";
}

void TestFileDataModelProxy::sorting()
{
    QFETCH(int, order);
    SortModel sorted(nullptr);
    sorted.setSourceModel(&m_files);
    sorted.setSortOrder(order);
    QTEST(namesIn(sorted).join(' '), "names");
}

void TestFileDataModelProxy::theOrderIsKept()
{
    JUV_NAMESPACE::CSettings().remove("SettingsNameFileBrowserSortOrder");
    QCOMPARE(SortModel::sortOrderFromSettings(), 20);
    SortModel(nullptr).setSortOrder(33);
    SortModel sorted(nullptr);
    sorted.setSourceModel(&m_files);
    QCOMPARE(namesIn(sorted).first(), "d.nef");
}

void TestFileDataModelProxy::recentFilesKeepTheirOrder()
{
    CRecentFilesSortModel sorted(nullptr);
    sorted.setSourceModel(&m_files);
    QCOMPARE(namesIn(sorted).first(), "b.jpg");
    sorted.setRecentFiles({"/p/e.nef", "/p/../p/c.tif", "/p/d.nef", "/p/A.jpg", "/p/a.jpg"});
    QCOMPARE(namesIn(sorted).join(' '), "b.jpg e.nef c.tif d.nef A.jpg a.jpg");
}

TEST_CLASS(TestFileDataModelProxy)
#include "tst_filedatamodelproxy.moc"
