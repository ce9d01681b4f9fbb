#include "controls/colorswatch.h"
#include "kit/modaldialog.h"
#include "support/testsuite.h"

#include <QColorDialog>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>

class TestColorSwatch : public QObject
{
    Q_OBJECT

private slots:
    void letsTheUserChoose();
};

void TestColorSwatch::letsTheUserChoose()
{
    ColorSwatch swatch("colorPicker");
    swatch.setColor(Qt::red);
    QSignalSpy chosen(&swatch, &ColorSwatch::colorChosen);
    qsizetype buttons = 0;
    const auto choose = [&](QColor color, QDialog::DialogCode answer) {
        onModalDialog([&, color, answer](QDialog &dialog) {
            static_cast<QColorDialog &>(dialog).setCurrentColor(color);
            buttons = 0;
            for (const QPushButton *button : dialog.findChildren<QPushButton *>())
                buttons += button->isVisible();
            dialog.done(answer);
        });
        swatch.click();
    };

    qunsetenv("WAYLAND_DISPLAY");
    choose(Qt::blue, QDialog::Rejected);
    QCOMPARE(swatch.color(), QColor(Qt::red));
    QVERIFY(chosen.isEmpty());
    const qsizetype all = buttons;

    qputenv("WAYLAND_DISPLAY", "wayland-0");
    choose(Qt::blue, QDialog::Accepted);
    QCOMPARE(swatch.color(), QColor(Qt::blue));
    QCOMPARE(chosen.size(), 1);
    QCOMPARE(buttons, all - 1); // colours can't be taken from the screen there
}

TEST_CLASS(TestColorSwatch)
#include "tst_colorswatch.moc"
