#include "app/commandline.h"
#include "support/testsuite.h"

#include <QTest>

class TestCommandLine : public QObject
{
    Q_OBJECT

private slots:
    void options_data();
    void options();
};

void TestCommandLine::options_data()
{
    using Options = QHash<QString, QString>;
    QTest::addColumn<QStringList>("arguments");
    QTest::addColumn<Options>("options");
    QTest::addColumn<QStringList>("files");

    const auto row = [](const char *name, QStringList arguments, Options options,
                        QStringList files) {
        QTest::newRow(name) << arguments << options << files;
    };
    row("a file", {"/pictures/a.jpg"}, {}, {"/pictures/a.jpg"});
    row("addresses", {"file:///my%20pictures/a.jpg", "file://localhost/b.jpg"}, {},
        {"/my pictures/a.jpg", "/b.jpg"});
    row("two forms", {"--plugin-name", "lightroom", "--process-image=/a=b.jpg", "c.jpg"},
        {{"plugin-name", "lightroom"}, {"process-image", "/a=b.jpg"}}, {"c.jpg"});
    row("without a value", {"--mkcrm", "--show-about=", "--script"}, {{"show-about", ""}}, {});
    row("the last one counts", {"--session=1", "--session", "2"}, {{"session", "2"}}, {});
    row("unknown or misspelt", {"--verbose", "--Session=1"}, {}, {"--verbose", "--Session=1"});
}

void TestCommandLine::options()
{
    QFETCH(QStringList, arguments);
    const CommandLine commandLine = parseCmdParams(arguments);
    QTEST(commandLine.options, "options");
    QTEST(commandLine.files, "files");
}

TEST_CLASS(TestCommandLine)
#include "tst_commandline.moc"
