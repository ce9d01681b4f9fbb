#include "support/testsuite.h"
#include "utils/recentdocuments.h"

#include <QDir>
#include <QDomDocument>
#include <QFile>
#include <QStandardPaths>
#include <QTest>

class TestRecentDocuments : public QObject
{
    Q_OBJECT

private slots:
    void init();

    void keepsWhatOthersWrote();
    void leavesADamagedListAlone();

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

TEST_CLASS(TestRecentDocuments)
#include "tst_recentdocuments.moc"
