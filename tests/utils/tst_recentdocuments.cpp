#include "support/testsuite.h"
#include "utils/recentdocuments.h"

#include <QDir>
#include <QDomDocument>
#include <QFile>
#include <QStandardPaths>
#include <QTest>

#include <csignal>

#include <sys/resource.h>

class TestRecentDocuments : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void keepsWhatOthersWrote();
    void leavesADamagedListAlone();
    void staysWhenTheDiskIsFull_data();
    void staysWhenTheDiskIsFull();

private:
    QByteArray read() const;
    void write(const QByteArray &text) const;

    QString m_path;
};

void TestRecentDocuments::init()
{
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
    m_path = folder + "/recently-used.xbel";
    QDir().mkpath(folder);
    QFile::remove(m_path);
}

QByteArray TestRecentDocuments::read() const
{
    QFile file(m_path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

void TestRecentDocuments::write(const QByteArray &text) const
{
    QFile file(m_path);
    QVERIFY(file.open(QIODevice::WriteOnly));
    file.write(text);
}

void TestRecentDocuments::keepsWhatOthersWrote()
{
    addToRecentDocuments("/p/a b.jpg");
    QByteArray text = read();
    text.replace("</xbel>", R"(<bookmark href="file:///p/other.txt" added="x"/></xbel>)");
    write(text);
    addToRecentDocuments("/p/a b.jpg");
    addToRecentDocuments("/p/c.tif");

    QDomDocument document;
    QVERIFY(document.setContent(read(), true)); // all prefixes have their namespaces
    const QDomNodeList entries = document.elementsByTagName("bookmark");
    QCOMPARE(entries.size(), 3);
    const QDomElement first = entries.at(0).toElement();
    QCOMPARE(first.attribute("href"), "file:///p/a%20b.jpg");
    QCOMPARE(entries.at(1).toElement().attribute("added"), "x");
    const QString bookmarks = "http://www.freedesktop.org/standards/desktop-bookmarks";
    const QDomNodeList programs = document.elementsByTagNameNS(bookmarks, "application");
    QCOMPARE(programs.at(0).toElement().attribute("count"), "2");
}

void TestRecentDocuments::leavesADamagedListAlone()
{
    write("<xbel><bookmark");
    addToRecentDocuments("/p/a.jpg");
    QCOMPARE(read(), "<xbel><bookmark");
}

void TestRecentDocuments::staysWhenTheDiskIsFull_data()
{
    QTest::addColumn<int>("length");
    QTest::addColumn<int>("room");
    QTest::newRow("short list") << 0 << 0;
    QTest::newRow("long list, of which a part fits") << 100000 << 4096;
}

void TestRecentDocuments::staysWhenTheDiskIsFull()
{
    QFETCH(int, length);
    QFETCH(int, room);
    const QByteArray list = "<xbel><!--" + QByteArray(length, 'x') + "--></xbel>";
    write(list);
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    QCOMPARE(getrlimit(RLIMIT_FSIZE, &usual), 0);
    const rlimit full{rlim_t(room), usual.rlim_max};
    QCOMPARE(setrlimit(RLIMIT_FSIZE, &full), 0);
    addToRecentDocuments("/p/a.jpg");
    QCOMPARE(setrlimit(RLIMIT_FSIZE, &usual), 0);
    QCOMPARE(read(), list);
}

TEST_CLASS(TestRecentDocuments)
#include "tst_recentdocuments.moc"
