#include "support/testsuite.h"

#include <QDirIterator>
#include <QDomDocument>
#include <QFile>
#include <QImage>
#include <QRegularExpression>
#include <QTest>

/// What sources and style sheets name has to exist, or the user sees a blank.
class TestResources : public QObject
{
    Q_OBJECT

private slots:
    void namedFilesExist();
    void iconsCanBeDrawn();
    void translationsKeepPlaceholders();
};

namespace {

QStringList filesBelow(const QString &folder, const QStringList &names)
{
    QStringList files;
    QDirIterator iterator(folder, names, QDir::Files, QDirIterator::Subdirectories);
    while (iterator.hasNext())
        files += iterator.next();
    return files;
}

QString contentOf(const QString &fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

QStringList placeholders(const QString &text)
{
    static const QRegularExpression s_placeholder("%n|%\\d");
    QStringList found;
    for (auto match = s_placeholder.globalMatch(text); match.hasNext();)
        found += match.next().captured();
    found.sort();
    return found;
}

} // namespace

void TestResources::namedFilesExist()
{
    const QStringList files = filesBelow(JUV_SOURCES "/src", {"*.cpp", "*.h", "*.ui"}) +
                              filesBelow(JUV_SOURCES "/resources/qss", {"*.qss"});
    static const QRegularExpression s_path(
        R"(:/\w[\w/-]+\.[a-z]+)"); // names with "%1" are left out
    QStringList missing;
    int count = 0;
    for (const QString &file : files) {
        const QString content = contentOf(file);
        for (auto match = s_path.globalMatch(content); match.hasNext(); ++count) {
            const QString path = match.next().captured();
            if (!QFile::exists(path))
                missing += path + " in " + file;
        }
    }
    QVERIFY(count > 50);
    QVERIFY2(missing.isEmpty(), qPrintable(missing.join('\n')));
}

void TestResources::iconsCanBeDrawn()
{
    for (const QString &file : filesBelow(":/icons", {"*.svg"})) {
        QVERIFY2(!QImage(file).isNull(), qPrintable(file));
    }
}

void TestResources::translationsKeepPlaceholders()
{
    for (const QString &file : filesBelow(JUV_SOURCES "/resources/translations", {"*.ts"})) {
        QDomDocument document;
        QVERIFY2(document.setContent(contentOf(file)), qPrintable(file));
        const QDomNodeList messages = document.elementsByTagName("message");
        QVERIFY(!messages.isEmpty());
        for (int i = 0; i < messages.size(); ++i) {
            const QString source = messages.at(i).firstChildElement("source").text();
            const QString translation = messages.at(i).firstChildElement("translation").text();
            if (!translation.isEmpty())
                QVERIFY2(placeholders(source) == placeholders(translation),
                         qPrintable(translation));
        }
    }
}

TEST_CLASS(TestResources)
#include "tst_resources.moc"
