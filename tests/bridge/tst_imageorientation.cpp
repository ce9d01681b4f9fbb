#include "bridge/imageorientation.h"
#include "support/testsuite.h"

#include <QTest>

class TestImageOrientation : public QObject
{
    Q_OBJECT

private slots:
    void pointsFollowTheDisplayedPicture_data();
    void pointsFollowTheDisplayedPicture();
    void actionsChangeWhatIsDisplayed_data();
    void actionsChangeWhatIsDisplayed();
    void unknownValuesChangeNothing();
};

static const QPointF kPoint(0.25, 0.125);

void TestImageOrientation::pointsFollowTheDisplayedPicture_data()
{
    QTest::addColumn<int>("value");
    QTest::addColumn<QPointF>("displayed");

    const auto [x, y] = std::pair(kPoint.x(), kPoint.y());
    QTest::newRow("None") << 1 << QPointF(x, y);
    QTest::newRow("HorizontalFlip") << 2 << QPointF(1 - x, y);
    QTest::newRow("180CW") << 3 << QPointF(1 - x, 1 - y);
    QTest::newRow("VerticalFlip") << 4 << QPointF(x, 1 - y);
    QTest::newRow("270CWAndHorizontalFlip") << 5 << QPointF(1 - y, 1 - x);
    QTest::newRow("90CW") << 6 << QPointF(1 - y, x);
    QTest::newRow("90CWAndHorizontalFlip") << 7 << QPointF(y, x);
    QTest::newRow("270CW") << 8 << QPointF(y, 1 - x);
}

void TestImageOrientation::pointsFollowTheDisplayedPicture()
{
    QFETCH(int, value);
    const ImageOrientation orientation(value);
    QTEST(orientation.mapToTarget(kPoint), "displayed");
    QCOMPARE(orientation.mapNormalizedPoint(orientation.mapToTarget(kPoint)), kPoint);
    QCOMPARE(ImageOrientation::fromString(QTest::currentDataTag()), orientation);
}

void TestImageOrientation::actionsChangeWhatIsDisplayed_data()
{
    QTest::addColumn<int>("value");
    for (int value = 1; value <= 8; ++value)
        QTest::addRow("%s", ImageOrientation(value).toString().c_str()) << value;
}

void TestImageOrientation::actionsChangeWhatIsDisplayed()
{
    QFETCH(int, value);
    using Action = ImageOrientation::Action;
    const ImageOrientation before(value);
    const auto [x, y] = std::pair(before.mapToTarget(kPoint).x(), before.mapToTarget(kPoint).y());
    const auto after = [&](Action action) {
        return before.transformed(action).mapToTarget(kPoint);
    };
    QCOMPARE(after(Action::RotateLeft), QPointF(y, 1 - x));
    QCOMPARE(after(Action::RotateRight), QPointF(1 - y, x));
    QCOMPARE(after(Action::FlipHorizontally), QPointF(1 - x, y));
    QCOMPARE(after(Action::FlipVertically), QPointF(x, 1 - y));
}

void TestImageOrientation::unknownValuesChangeNothing()
{
    QCOMPARE(ImageOrientation(9), ImageOrientation(1));
    QCOMPARE(ImageOrientation::fromString("90cw"), ImageOrientation(1));
    QCOMPARE(ImageOrientation::fromMetadata(nullptr), ImageOrientation(1));
    QCOMPARE(ImageOrientation::fromImageWrapper(nullptr), ImageOrientation(1));
    QCOMPARE(ImageOrientation(6).transformed(ImageOrientation::Action(4)), ImageOrientation(6));
}

TEST_CLASS(TestImageOrientation)
#include "tst_imageorientation.moc"
