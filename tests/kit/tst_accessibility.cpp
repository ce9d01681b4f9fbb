#include "kit/accessibility.h"
#include "support/testsuite.h"

#include <QAccessible>
#include <QLineEdit>
#include <QSignalSpy>
#include <QSpinBox>
#include <QStandardItemModel>
#include <QTest>
#include <QTreeView>

using namespace JUV_NAMESPACE;

class TestAccessibility : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { setUpAccessibility(); }
    void textFieldsAnswerEverywhere_data();
    void textFieldsAnswerEverywhere();
    void spinBoxesAnswer();
    void whatIsDictatedCountsAsTyped();
    void hiddenTreesTellPresentRows();
};

void TestAccessibility::textFieldsAnswerEverywhere_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QStringList>("words");
    QTest::newRow("file name") << "photo.jpg" << QStringList{"photo", ".", "jpg"};
    QTest::newRow("begins and ends without a word")
        << "(a b) " << QStringList{"(", "a", " ", "b", ") "};
    QTest::newRow("no word at all") << "..." << QStringList{"..."};
    QTest::newRow("empty") << "" << QStringList{};
}

void TestAccessibility::textFieldsAnswerEverywhere()
{
    QFETCH(QString, text);
    QFETCH(QStringList, words);
    QLineEdit edit(text);
    auto *const access = QAccessible::queryAccessibleInterface(&edit)->textInterface();
    using Ask = decltype(&QAccessibleTextInterface::textAtOffset);
    int start = 0;
    int end = 0;
    for (const Ask ask :
         {&QAccessibleTextInterface::textBeforeOffset, &QAccessibleTextInterface::textAtOffset,
          &QAccessibleTextInterface::textAfterOffset}) {
        for (int type = QAccessible::CharBoundary; type <= QAccessible::NoBoundary; ++type) {
            for (int offset = -2; offset <= text.size() + 1; ++offset) {
                const auto boundary = QAccessible::TextBoundaryType(type);
                const QString answer = (access->*ask)(offset, boundary, &start, &end);
                QCOMPARE(answer, text.mid(start, end - start));
            }
        }
    }

    QStringList read;
    for (int offset = 0; offset < text.size(); offset = end)
        read << access->textAtOffset(offset, QAccessible::WordBoundary, &start, &end);
    QCOMPARE(read, words);
    QCOMPARE(access->textAtOffset(-1, QAccessible::WordBoundary, &start, &end),
             words.value(words.size() - 1));
}

void TestAccessibility::spinBoxesAnswer()
{
    QSpinBox box;
    box.setRange(2, 64);
    box.setValue(12);
    QAccessibleInterface *const access = QAccessible::queryAccessibleInterface(&box);
    int start = 0;
    int end = 0;
    QCOMPARE(access->textInterface()->textAtOffset(2, QAccessible::WordBoundary, &start, &end),
             "12");
    access->valueInterface()->setCurrentValue(8.0);
    QCOMPARE(box.value(), 8);
    QCOMPARE(access->valueInterface()->maximumValue().toInt(), 64);
}

void TestAccessibility::whatIsDictatedCountsAsTyped()
{
    QLineEdit edit("old.jpg");
    const QSignalSpy typed(&edit, &QLineEdit::textEdited);
    auto *const access = QAccessible::queryAccessibleInterface(&edit)->editableTextInterface();
    access->replaceText(0, 3, "new");
    access->insertText(3, "er");
    access->deleteText(5, 9);
    QCOMPARE(edit.text(), "newer");
    QCOMPARE(typed.size(), 3);
    edit.selectAll();
    access->insertText(99, "!"); // beyond the end
    QCOMPARE(edit.text(), "newer!");
    edit.setReadOnly(true);
    access->deleteText(0, 5);
    QCOMPARE(edit.text(), "newer!");
}

void TestAccessibility::hiddenTreesTellPresentRows()
{
    QStandardItemModel model;
    for (const char *name : {"b", "a"})
        model.appendRow(new QStandardItem(name));
    model.item(0)->appendRow(new QStandardItem("in b"));
    QTreeView tree;
    auto *const access = QAccessible::queryAccessibleInterface(&tree);
    tree.setModel(&model); // readers may be earlier
    tree.expand(model.index(0, 0));
    const auto rows = [access] {
        QStringList names;
        for (int i = 1; i < access->childCount(); ++i) // below the header
            names << access->child(i)->text(QAccessible::Name);
        return names;
    };
    QTRY_COMPARE(rows(), QStringList({"b", "in b", "a"}));
    model.sort(0);
    // Qt tells it, too, when there are readers.
    QAccessibleTableModelChangeEvent change(&tree, QAccessibleTableModelChangeEvent::ModelReset);
    access->tableInterface()->modelChange(&change);
    QCOMPARE(rows(), QStringList({"a", "b", "in b"}));
}

TEST_CLASS(TestAccessibility)
#include "tst_accessibility.moc"
