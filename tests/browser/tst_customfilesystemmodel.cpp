#include "browser/folders/customfilesystemmodel.h"
#include "support/testsuite.h"
#include "utils/languagemanager.h"

#include <QAbstractItemModelTester>
#include <QDir>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using Model = CustomFileSystemModel;

class TestCustomFileSystemModel : public QObject
{
    Q_OBJECT

private slots:
    void init();
    void cleanup();
    void volumesAreTheFirstLevel();
    void nameOfTheRootFollowsTheLanguage();
    void foldersAreListedOneLevelAhead();
    void order();
    void followsTheDisk();
    void newFolders();
    void renaming_data();
    void renaming();

private:
    void make(const QStringList &folders) const;
    /// Names below a folder, in their order.
    QStringList names(const QString &folder = {}) const;
    QString path(const QString &name) const { return m_folder->filePath(name); }

    std::unique_ptr<QTemporaryDir> m_folder;
    std::unique_ptr<Model> m_model;
    std::unique_ptr<QAbstractItemModelTester> m_tester;
};

void TestCustomFileSystemModel::init()
{
    m_folder = std::make_unique<QTemporaryDir>();
    m_model = std::make_unique<Model>();
    m_model->updateVolumes({"/", path("")}); // thousands of folders may lie beside it
    m_tester = std::make_unique<QAbstractItemModelTester>(
        m_model.get(), QAbstractItemModelTester::FailureReportingMode::Fatal);
}

void TestCustomFileSystemModel::cleanup()
{
    m_tester.reset();
    m_model.reset();
}

void TestCustomFileSystemModel::make(const QStringList &folders) const
{
    for (const QString &folder : folders)
        QVERIFY(QDir().mkpath(path(folder)));
}

QStringList TestCustomFileSystemModel::names(const QString &folder) const
{
    const QModelIndex parent = m_model->findIndex(path(folder));
    QStringList names;
    for (int row = 0; row < m_model->rowCount(parent); ++row)
        names << m_model->index(row, 0, parent).data().toString();
    return names;
}

void TestCustomFileSystemModel::volumesAreTheFirstLevel()
{
    make({"disk/photos", "other"});
    m_model->createTree(path("disk/photos"));
    m_model->tryToExpandIndex(m_model->findIndex(path("")));
    QTRY_COMPARE(names(), QStringList({"disk", "other"}));

    m_model->updateVolumes({"/", path(""), path("disk")});
    QCOMPARE(m_model->rowCount(), 3);
    QTRY_COMPARE(names(), QStringList("other")); // each folder has one place
    m_model->createTree(path("disk/photos"));
    const QModelIndex photos = m_model->findIndex(path("disk/photos"));
    QCOMPARE(photos.data(Model::PathRole).toString(), path("disk/photos/"));
    QVERIFY(!photos.parent().parent().isValid());
    QVERIFY(!m_model->flags(photos.parent()).testFlag(Qt::ItemIsEditable));

    m_model->updateVolumes({"/", path("")});
    QCOMPARE(m_model->rowCount(), 2);
    QTRY_COMPARE(names(), QStringList({"disk", "other"}));
}

void TestCustomFileSystemModel::nameOfTheRootFollowsTheLanguage()
{
    auto &languages = JUV_NAMESPACE::CLanguageManager::instance();
    languages.loadLanguageForApp();
    const int english = languages.currentLanguageIndex();
    const QModelIndex root = m_model->findIndex("/");
    QCOMPARE(root.data().toString(), "File system"); // its label, if it has one, isn't known yet
    QVERIFY(languages.changeLanguage(languages.getLanguageIndexFromID(1031)));
    const QString german = root.data().toString();
    languages.changeLanguage(english);
    QCOMPARE(german, "Dateisystem");
}

void TestCustomFileSystemModel::foldersAreListedOneLevelAhead()
{
    make({"a/b/c", "empty", ".hidden"});
    QVERIFY(QFile(path("file")).open(QIODevice::WriteOnly));
    m_model->createTree(path(""));
    const QModelIndex top = m_model->findIndex(path(""));
    QVERIFY(m_model->hasChildren(top));
    m_model->tryToExpandIndex(top);
    QTRY_COMPARE(names(), QStringList({"a", "empty"}));
    QTRY_VERIFY(!m_model->hasChildren(m_model->findIndex(path("empty"))));
    QTRY_COMPARE(names("a"), QStringList("b"));
    QVERIFY(!m_model->findIndex(path("a/b/c")).isValid());

    m_model->createTree(path(".hidden"));
    QVERIFY(m_model->findIndex(path(".hidden")).isValid());
    m_model->createTree(path("not there"));
    QVERIFY(!m_model->findIndex(path("not there")).isValid());
}

void TestCustomFileSystemModel::order()
{
    make({"b", "A", "ab", "ab c"});
    m_model->createTree(path(""));
    QTRY_COMPARE(names(), QStringList({"A", "ab c", "ab", "b"}));
    const QPersistentModelIndex index = m_model->findIndex(path("ab"));
    m_model->sort(0, Qt::DescendingOrder);
    QCOMPARE(names(), QStringList({"b", "ab", "ab c", "A"}));
    QCOMPARE(index.data().toString(), "ab");
}

void TestCustomFileSystemModel::followsTheDisk()
{
    make({"20/x", "2019/x"});
    m_model->createTree(path("20/x"));
    QTRY_COMPARE(names(), QStringList({"20", "2019"}));
    QTRY_COMPARE(names("2019"), QStringList("x"));

    QVERIFY(QDir(path("20")).removeRecursively());
    make({"2019/x/y", "2019/z"});
    QTRY_COMPARE(names(), QStringList("2019"));
    QTRY_COMPARE(names("2019"), QStringList({"x", "z"}));

    // A renamed folder stays selected, where the file system records when folders were created.
    const bool isKnownAgain = QFileInfo(path("2019")).birthTime().isValid();
    const QPersistentModelIndex chosen = m_model->findIndex(path("2019/x"));
    QVERIFY(QDir().rename(path("2019"), path("2020")));
    QTRY_COMPARE(names(), QStringList("2020"));
    QTRY_COMPARE(names("2020"), QStringList({"x", "z"}));
    QCOMPARE(chosen.isValid(), isKnownAgain);
}

void TestCustomFileSystemModel::newFolders()
{
    make({"a", "new", "new (2)"});
    m_model->createTree(path(""));
    const QModelIndex top = m_model->findIndex(path(""));
    const QPersistentModelIndex created = m_model->createDirectory("new", top);
    QCOMPARE(created.data().toString(), "new (3)");
    QVERIFY(QDir(path("new (3)")).exists());
    QVERIFY(!m_model->hasChildren(created));
    QVERIFY(!m_model->createDirectory("../new", top).isValid());
    QTRY_COMPARE(names(), QStringList({"a", "new (2)", "new (3)", "new"}));

    make({"new (3)/below"}); // it is watched from the start
    QTRY_COMPARE(names("new (3)"), QStringList("below"));
}

void TestCustomFileSystemModel::renaming_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<bool>("isRenamed");

    QTest::newRow("new") << " c " << true;
    QTest::newRow("other case") << "A" << true;
    QTest::newRow("taken") << "b" << false;
    QTest::newRow("empty") << " " << false;
    QTest::newRow("out of the folder") << "../c" << false;
}

void TestCustomFileSystemModel::renaming()
{
    QFETCH(QString, name);
    QFETCH(bool, isRenamed);
    make({"a/below/deep", "b"});
    m_model->createTree(path("a/below"));
    const QPersistentModelIndex index = m_model->findIndex(path("a"));
    QTRY_VERIFY(m_model->findIndex(path("a/below/deep")).isValid());
    QTRY_VERIFY(m_model->flags(index).testFlag(Qt::ItemIsEditable));
    QCOMPARE(m_model->setData(index, name), isRenamed);

    const QString now = isRenamed ? name.trimmed() : "a";
    QCOMPARE(index.data(Model::PathRole).toString(), path(now + '/'));
    QVERIFY(QDir(path(now + "/below/deep")).exists());
    make({now + "/below/new"}); // still followed
    QTRY_COMPARE(names(now + "/below"), QStringList({"deep", "new"}));
    QCOMPARE(names().size(), 2);
}

TEST_CLASS(TestCustomFileSystemModel)
#include "tst_customfilesystemmodel.moc"
