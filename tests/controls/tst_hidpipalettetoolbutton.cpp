#include "controls/hidpipalettetoolbutton.h"
#include "support/testsuite.h"

#include <QTest>

class TestHiDpiPaletteToolButton : public QObject
{
    Q_OBJECT

private slots:
    void textAndIconLieApart_data();
    void textAndIconLieApart();
};

void TestHiDpiPaletteToolButton::textAndIconLieApart_data()
{
    QTest::addColumn<Qt::ToolButtonStyle>("style");
    QTest::addColumn<Qt::LayoutDirection>("direction");
    QTest::addColumn<bool>("iconIsAtTheEnd");

    QTest::newRow("beside") << Qt::ToolButtonTextBesideIcon << Qt::LeftToRight << true;
    QTest::newRow("beside, mirrored") << Qt::ToolButtonTextBesideIcon << Qt::RightToLeft << false;
    QTest::newRow("under") << Qt::ToolButtonTextUnderIcon << Qt::LeftToRight << false;
}

void TestHiDpiPaletteToolButton::textAndIconLieApart()
{
    QFETCH(Qt::ToolButtonStyle, style);
    QFETCH(Qt::LayoutDirection, direction);
    QFETCH(bool, iconIsAtTheEnd);
    QPixmap red(16, 16);
    red.fill(Qt::red);
    CHiDpiPaletteToolButton button;
    button.setText("MMMM");
    button.setTextColor(Qt::green);
    button.setIcon(red);
    button.setIconSize(red.size());
    button.setToolButtonStyle(style);
    button.setLayoutDirection(direction);
    button.resize(button.sizeHint());

    QImage image(button.size(), QImage::Format_RGB32);
    image.fill(Qt::black);
    button.render(&image, {}, {}, QWidget::DrawChildren);
    QRect icon;
    QRect text;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            const QColor color = image.pixelColor(x, y);
            if (color.red() > 128)
                icon |= QRect(x, y, 1, 1);
            else if (color.green() > 128)
                text |= QRect(x, y, 1, 1);
        }
    }
    QCOMPARE(icon.size(), red.size());
    QVERIFY(text.width() > 16);
    QVERIFY(!icon.intersects(text));
    const bool isAtTheEnd = icon.right() == image.width() - 1 && icon.left() > text.right();
    QCOMPARE(isAtTheEnd, iconIsAtTheEnd);
}

TEST_CLASS(TestHiDpiPaletteToolButton)
#include "tst_hidpipalettetoolbutton.moc"
