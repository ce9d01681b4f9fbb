#include "browser/files/filedatamodel.h"
#include "browser/files/filetexts.h"
#include "photofolder.h"
#include "support/testsuite.h"

#include <QAbstractItemModelTester>
#include <QDateTime>
#include <QSignalSpy>
#include <QTest>

#include <algorithm>

using Model = CFileDataModel;

class TestFileDataModel : public QObject
{
    Q_OBJECT

private slots:
    void texts();
    void foldersFillTheModel();
    void showsWhatTheCameraWrote();
    void changedFilesKeepTheirRow();
    void foldersChangeInMidScan();
    void removal();
    void renaming_data();
    void renaming();
    void renamingTakesTheXmpFileAlong();
    void followsRenamedFiles();
    void stacksAreRenamedWhole();
};

namespace {

/// A model that shows a folder.
struct Shown
{
    explicit Shown(const QString &folder,
                   const QList<Juv::FileFormat> &formats = CeUtils::editableFileFormats())
        : model(nullptr, formats)
    {
        show(folder);
        settle();
    }
    void show(const QString &folder)
    {
        model.scanner().addSource(std::make_unique<CDirFilesSource>(folder));
    }
    bool settle()
    {
        return QTest::qWaitFor([this] { return !model.scanner().isScanning(); }, 30000);
    }
    QStringList names() const
    {
        QStringList names;
        for (int row = 0; row < model.rowCount(); ++row)
            names << QFileInfo(value(row, Model::SourcePathRole).toString()).fileName();
        names.sort();
        return names;
    }
    QVariant value(int row, int role) const { return model.index(row).data(role); }
    int rowOf(const QString &name) const
    {
        for (int row = 0; row < model.rowCount(); ++row) {
            if (value(row, Model::SourcePathRole).toString().endsWith('/' + name))
                return row;
        }
        return -1;
    }

    Model model;
    QAbstractItemModelTester tester{&model, QAbstractItemModelTester::FailureReportingMode::Fatal};
};

} // namespace

void TestFileDataModel::texts()
{
    QCOMPARE(isoText(0), "");
    QCOMPARE(isoText(400), "ISO 400");
    QCOMPARE(apertureText(0), "");
    QCOMPARE(apertureText(2.8), "f/2.8f");
    QCOMPARE(exposureTimeText(0), "");
    QCOMPARE(exposureTimeText(0.004), "1/250\"");
    QCOMPARE(exposureTimeText(2), "2.00\"");
}

void TestFileDataModel::foldersFillTheModel()
{
    const PhotoFolder folder({"a.jpg", "A.jpg", "c.png", ".d.jpg"});
    Juv::SavePixelDataWithExifDeduceFormat(*TestPictures::gradient({96, 64}), nullptr,
                                           folder.path("b.tif").toStdString(), {}, nullptr);
    TestPictures::write(folder.path("text.jpg"), "no picture");
    const Shown shown(folder.path());
    QCOMPARE(shown.names(), QStringList({"A.jpg", "a.jpg", "b.tif"}));
    const int row = shown.rowOf("b.tif");
    QCOMPARE(shown.value(row, Qt::DisplayRole).toString(), "b");
    QCOMPARE(shown.value(row, Qt::ToolTipRole).toString(), "b.tif");
    QCOMPARE(shown.value(row, Model::FileTypeLabelRole).toString(), "TIFF");
    QCOMPARE(shown.value(row, Model::IsStackedRole).toBool(), false);
    QCOMPARE(shown.value(row, Model::FileSizesRole).value<QList<qlonglong>>(),
             QList<qlonglong>{QFileInfo(folder.path("b.tif")).size()});
    QVERIFY(!shown.value(3, Qt::DisplayRole).isValid());
}

void TestFileDataModel::showsWhatTheCameraWrote()
{
    const PhotoFolder folder({"a.jpg", "b.jpg"});
    TestPictures::writeTags(folder.path("a.jpg"),
                            {{"Exif.Photo.ISOSpeedRatings", "400"},
                             {"Exif.Photo.ExposureTime", "1/250"},
                             {"Exif.Photo.FNumber", "28/10"},
                             {"Exif.Photo.DateTimeOriginal", "2020:03:04 05:06:07"},
                             {"Exif.Photo.OffsetTimeOriginal", "+02:00"}});
    const Shown shown(folder.path());
    const int a = shown.rowOf("a.jpg");
    QCOMPARE(shown.value(a, Model::IsoTextRole).toString(), "ISO 400");
    QCOMPARE(shown.value(a, Model::ExposureTimeTextRole).toString(), "1/250\"");
    QCOMPARE(shown.value(a, Model::ApertureRole).toDouble(), 2.8);
    const QDateTime time(QDate(2020, 3, 4), QTime(5, 6, 7), Qt::OffsetFromUTC, 7200);
    QCOMPARE(shown.value(a, Model::DateRole).toDateTime(), time);

    const int b = shown.rowOf("b.jpg");
    QCOMPARE(shown.value(b, Model::IsoTextRole).toString(), "");
    QCOMPARE(shown.value(b, Model::ShootDateTextRole).toString(), "");
    QVERIFY(shown.value(b, Model::DateRole).toDateTime() > time);
}

void TestFileDataModel::changedFilesKeepTheirRow()
{
    const PhotoFolder folder({"a.jpg", "b.jpg"});
    Shown shown(folder.path());
    const int row = shown.rowOf("a.jpg");
    const QVariant key = shown.value(row, Model::ItemKeyRole);
    QSignalSpy changed(&shown.model, &Model::dataChanged);

    const QString path = folder.add("a.jpg", Qt::blue, {400, 300});
    shown.model.addEntry(QFileInfo(path));
    QVERIFY(shown.settle());
    QCOMPARE(shown.value(row, Model::ItemKeyRole), key);
    QCOMPARE(shown.value(row, Model::FileSizesRole).value<QList<qlonglong>>(),
             QList<qlonglong>{QFileInfo(path).size()});
    QVERIFY(std::ranges::any_of(changed, [row](const QVariantList &arguments) {
        return arguments.first().toModelIndex().row() == row;
    }));

    TestPictures::write(path, "no picture any more");
    shown.model.addEntry(QFileInfo(path));
    QVERIFY(shown.settle());
    QCOMPARE(shown.names(), QStringList("b.jpg"));
}

void TestFileDataModel::foldersChangeInMidScan()
{
    const PhotoFolder first;
    const PhotoFolder second({"x.jpg", "y.jpg"});
    const QString picture = first.add("0.jpg");
    for (int i = 1; i < 300; ++i)
        QFile::copy(picture, first.path(QString("%1.jpg").arg(i)));

    Shown shown(second.path());
    for (int i = 0; i < 20; ++i) {
        shown.model.clear();
        shown.show(first.path());
        QTRY_VERIFY(shown.model.rowCount() > 0);
        shown.model.clear();
        shown.show(second.path());
    }
    QVERIFY(shown.settle());
    QCOMPARE(shown.names(), QStringList({"x.jpg", "y.jpg"}));
}

void TestFileDataModel::removal()
{
    const QStringList names{"0.jpg", "1.jpg", "2.jpg", "3.jpg", "4.jpg", "5.jpg"};
    const PhotoFolder folder(names);
    Shown shown(folder.path());
    QSignalSpy rows(&shown.model, &Model::rowsRemoved);
    QSignalSpy files(&shown.model, &Model::fileWasRemoved);

    QFileInfoList removed{QFileInfo(folder.path("no.jpg"))};
    QStringList left;
    for (int row = 0; row < 6; ++row) {
        const QString path = shown.value(row, Model::SourcePathRole).toString();
        if (row == 1 || row == 3 || row == 4)
            removed << QFileInfo(path);
        else
            left << QFileInfo(path).fileName();
    }
    left.sort();
    QCOMPARE(shown.model.removeEntriesBySourcePath(removed), 3);
    QCOMPARE(rows.size(), 2); // neighbours are removed together
    QCOMPARE(files.size(), 3);
    QCOMPARE(shown.names(), left);

    QVERIFY(!shown.model.removeRows(2, 2));
    QVERIFY(!shown.model.removeRows(1, 0));
    QVERIFY(shown.model.removeRows(0, 3));
    QVERIFY(!shown.model.clear());
}

void TestFileDataModel::renaming_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("result");
    QTest::addColumn<int>("refusals");

    QTest::newRow("new") << " c "
                         << "c.jpg" << 0;
    QTest::newRow("other case") << "A"
                                << "A.jpg" << 0;
    QTest::newRow("with a dot") << "a.1"
                                << "a.1.jpg" << 0;
    QTest::newRow("same") << "a"
                          << "a.jpg" << 0;
    QTest::newRow("empty") << " "
                           << "a.jpg" << 0;
    QTest::newRow("out of the folder") << "../c"
                                       << "a.jpg" << 0;
    QTest::newRow("taken") << "b"
                           << "a.jpg" << 1;
}

void TestFileDataModel::renaming()
{
    QFETCH(QString, name);
    QFETCH(QString, result);
    const PhotoFolder folder({"a.jpg", "b.jpg"});
    Shown shown(folder.path());
    QSignalSpy renamed(&shown.model, &Model::fileWasRenamed);
    QSignalSpy refused(&shown.model, &Model::renameRefused);
    const bool isRenamed = shown.model.setData(shown.model.index(shown.rowOf("a.jpg")), name);
    QCOMPARE(isRenamed, result != "a.jpg");
    QCOMPARE(renamed.size(), int(isRenamed));
    QTEST(int(refused.size()), "refusals");
    QVERIFY(QFile::exists(folder.path(result)));
    QVERIFY(shown.rowOf(result) >= 0);
    QCOMPARE(QDir(folder.path()).entryList(QDir::Files).size(), 2);
}

void TestFileDataModel::renamingTakesTheXmpFileAlong()
{
    const PhotoFolder folder({"a.jpg"});
    TestPictures::write(folder.path("a.jpg.xmp"), "a");
    TestPictures::write(folder.path("c.jpg.xmp"), "c");
    Shown shown(folder.path());
    const QModelIndex picture = shown.model.index(0);
    QVERIFY(shown.model.setData(picture, "b"));
    QCOMPARE(TestPictures::read(folder.path("b.jpg.xmp")), "a");
    QVERIFY(shown.model.setData(picture, "c"));
    QCOMPARE(TestPictures::read(folder.path("c.jpg.xmp")), "c"); // of another picture, maybe
    QCOMPARE(shown.names(), QStringList("c.jpg"));
}

void TestFileDataModel::followsRenamedFiles()
{
    const PhotoFolder folder({"a.jpg", "b.jpg", "c.jpg"});
    Shown shown(folder.path());
    const auto rename = [&](const QString &from, const QString &to) {
        ::rename(folder.path(from).toLocal8Bit(), folder.path(to).toLocal8Bit());
        return shown.model.updateEntryPath(QFileInfo(folder.path(from)),
                                           QFileInfo(folder.path(to)));
    };
    QCOMPARE(rename("a.jpg", "d.jpg"), Model::EntryUpdate::Followed);
    QVERIFY(shown.model.hasEntry(QFileInfo(folder.path("d.jpg"))));
    QVERIFY(!shown.model.hasEntry(QFileInfo(folder.path("a.jpg"))));
    QCOMPARE(rename("a.jpg", "e.jpg"), Model::EntryUpdate::Unknown);
    QCOMPARE(rename("b.jpg", "b.txt"), Model::EntryUpdate::Removed);
    QCOMPARE(rename("c.jpg", "d.jpg"), Model::EntryUpdate::Removed);
    QVERIFY(shown.settle());
    QCOMPARE(shown.names(), QStringList("d.jpg"));
}

void TestFileDataModel::stacksAreRenamedWhole()
{
    const PhotoFolder folder({"a.jpeg"});
    TestPictures::writeDng(folder.path("a.dng"), {96, 64});
    Shown shown(folder.path(), {Juv::FileFormat::kJpeg, Juv::FileFormat::kDng});
    const QPersistentModelIndex raw = shown.model.index(shown.rowOf("a.dng"));
    const QPersistentModelIndex jpeg = shown.model.index(shown.rowOf("a.jpeg"));
    QCOMPARE(raw.data(Model::FileTypeLabelRole).toString(), "RAW+JPG");
    QCOMPARE(raw.data(Model::BuddyOrSourcePathRole), jpeg.data(Model::SourcePathRole));
    QCOMPARE(raw.data(Model::FileSizesRole).value<QList<qlonglong>>().size(), 2);

    QVERIFY(shown.model.setData(raw, "b"));
    QCOMPARE(shown.names(), QStringList({"b.dng", "b.jpeg"}));
    QVERIFY(raw.data(Model::IsStackedRole).toBool());

    // Too long for the second file alone.
    QVERIFY(!shown.model.setData(raw, QString(251, 'c')));
    QCOMPARE(QDir(folder.path()).entryList(QDir::Files), QStringList({"b.dng", "b.jpeg"}));
    QCOMPARE(shown.names(), QStringList({"b.dng", "b.jpeg"}));

    QVERIFY(shown.model.removeEntryBySourcePath(QFileInfo(folder.path("b.dng"))));
    QVERIFY(!jpeg.data(Model::IsStackedRole).toBool());
}

TEST_CLASS(TestFileDataModel)
#include "tst_filedatamodel.moc"
