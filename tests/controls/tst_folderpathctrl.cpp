#include "controls/folderpathctrl.h"
#include "support/testsuite.h"

#include <QDesktopServices>
#include <QDir>
#include <QFontMetrics>
#include <QMenu>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

class TestFolderPathCtrl : public QObject
{
    Q_OBJECT

private slots:
    void elidesParentsFirst();
    void everyPartOpensItsOwnFolder_data();
    void everyPartOpensItsOwnFolder();
    void aPictureIsLookedForInItsFolder();

public slots:
    void takeUrl(const QUrl &url) { m_opened = url; }

private:
    QUrl m_opened;
};

void TestFolderPathCtrl::elidesParentsFirst()
{
    const QFontMetrics metrics{QFont()};
    const QList<PathSegment> whole = splitPath("/a/Architecture of the city/b/c/d/Facades/");
    QCOMPARE(whole.last().path, "/a/Architecture of the city/b/c/d/Facades");
    for (int width = widthOf(whole, metrics); width > 150; width -= 10) {
        const QList<PathSegment> elided = elidePath(whole, width, metrics);
        QVERIFY(widthOf(elided, metrics) <= width);
        QCOMPARE(elided.last().text, "Facades");
        QCOMPARE(elided.first().path, "/");
    }
}

void TestFolderPathCtrl::everyPartOpensItsOwnFolder_data()
{
    QTest::addColumn<int>("width");
    QTest::newRow("wide") << 2000;
    QTest::newRow("narrow") << 250;
    QTest::newRow("very narrow") << 100;
}

void TestFolderPathCtrl::everyPartOpensItsOwnFolder()
{
    QFETCH(int, width);
    const QTemporaryDir root;
    const QString path =
        root.path() + "/A long name with an \u2026 in it/2023/Lisbon and Porto/Old town/Facades";
    QVERIFY(QDir().mkpath(path));
    CFolderPathCtrl bar;
    bar.setPath(path, width);
    bar.show();
    QCOMPARE(bar.toolTip().isEmpty(), width == 2000);

    const QSignalSpy links(&bar, &CFolderPathCtrl::linkActivated);
    for (int x = 0; x < bar.width(); ++x)
        QTest::mouseClick(&bar, Qt::LeftButton, {}, {x, 5});
    QStringList opened;
    for (const QVariantList &link : links) {
        const QString folder = link.first().toUrl().toLocalFile();
        if (opened.isEmpty() || opened.last() != folder)
            opened.append(folder);
    }
    // From the root inwards, each once, up to the folder itself.
    QCOMPARE(opened.first(), "/");
    QCOMPARE(opened.last(), path);
    for (int i = 1; i < opened.size(); ++i)
        QVERIFY(opened[i].startsWith(opened[i - 1]));
    if (width == 2000)
        QCOMPARE(opened.size(), path.count('/') + 1);
}

void TestFolderPathCtrl::aPictureIsLookedForInItsFolder()
{
    const QTemporaryDir folder;
    QFile picture(folder.filePath("a.jpg"));
    QVERIFY(picture.open(QIODevice::WriteOnly));
    CFolderPathCtrl bar;
    bar.setPath(picture.fileName(), 2000);
    bar.show();
    QDesktopServices::setUrlHandler("file", this, "takeUrl");
    QTimer::singleShot(0, this, [] {
        auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        menu->actions().last()->trigger();
        menu->close();
    });
    QTest::mouseClick(&bar, Qt::RightButton, {}, {bar.width() - 5, 5});
    QDesktopServices::unsetUrlHandler("file");
    QCOMPARE(m_opened.toLocalFile(), folder.path());
}

TEST_CLASS(TestFolderPathCtrl)
#include "tst_folderpathctrl.moc"
