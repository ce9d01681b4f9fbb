#include "corrections/correctioninfowidget.h"
#include "corrections/linkpainter.h"
#include "support/testsuite.h"

#include <QSignalSpy>
#include <QTest>
#include <QTextEdit>

class TestCorrectionInfoWidget : public QObject
{
    Q_OBJECT

private slots:
    void growsWithItsText();
    void linkReactsOnItsText();
};

void TestCorrectionInfoWidget::growsWithItsText()
{
    QWidget panel;
    CorrectionInfoWidget info(&panel);
    info.setMessage("One line");
    info.setFixedWidth(200);
    panel.show();
    info.show();
    const auto *text = info.findChild<QTextEdit *>();
    const int oneLine = text->height();
    info.setMessage("One line\nand another\nand a third");
    QVERIFY(text->height() >= 3 * oneLine - 3);
    info.setMessage("One line");
    QCOMPARE(text->height(), oneLine);
}

void TestCorrectionInfoWidget::linkReactsOnItsText()
{
    CorrectionInfoWidget info(nullptr);
    info.setLink("OK", "ok");
    info.resize(300, 100);
    info.show();
    auto *link = info.findChild<LinkPainter *>();
    QSignalSpy activated(&info, &CorrectionInfoWidget::linkActivated);
    QTest::mouseClick(link, Qt::LeftButton, {}, {link->sizeHint().width() - 2, 10});
    QCOMPARE(activated.size(), 1);
    QTest::mouseClick(link, Qt::LeftButton, {}, {link->sizeHint().width() + 20, 10});
    QCOMPARE(activated.size(), 1);
}

TEST_CLASS(TestCorrectionInfoWidget)
#include "tst_correctioninfowidget.moc"
