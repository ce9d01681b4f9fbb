#include "kit/drawing.h"
#include "support/testsuite.h"

#include <QImage>
#include <QPainter>
#include <QTest>

using namespace JUV_NAMESPACE;

class TestDrawing : public QObject
{
    Q_OBJECT

private slots:
    void lineMeetsCircle_data();
    void lineMeetsCircle();
    void comparesColours_data();
    void comparesColours();
    void toolLineCoversItsWay_data();
    void toolLineCoversItsWay();
    void everyCursorHasAPicture();
};

void TestDrawing::lineMeetsCircle_data()
{
    QTest::addColumn<QLineF>("line");
    QTest::addColumn<double>("radius");
    QTest::addColumn<QList<QPointF>>("points");
    const QLineF line(0, 0, 10, 0);
    QTest::newRow("crosses") << line << 5.0 << QList<QPointF>{{1, 0}, {9, 0}};
    QTest::newRow("crosses backwards")
        << QLineF(10, 0, 0, 0) << 5.0 << QList<QPointF>{{9, 0}, {1, 0}};
    QTest::newRow("touches") << line << 3.0 << QList<QPointF>{{5, 0}};
    QTest::newRow("misses") << line << 2.0 << QList<QPointF>{};
    QTest::newRow("no line") << QLineF(1, 1, 1, 1) << 5.0 << QList<QPointF>{};
}

void TestDrawing::lineMeetsCircle()
{
    QFETCH(QLineF, line);
    QFETCH(double, radius);
    QTEST(lineAndCircleIntersectionPoints(line.x1(), line.y1(), line.x2(), line.y2(), 5, 3, radius),
          "points");
}

void TestDrawing::comparesColours_data()
{
    QTest::addColumn<QImage::Format>("format");
    QTest::newRow("32 bits") << QImage::Format_RGB32;
    QTest::newRow("24 bits") << QImage::Format_RGB888;
    QTest::newRow("8 bits") << QImage::Format_Grayscale8;
}

void TestDrawing::comparesColours()
{
    QFETCH(QImage::Format, format);
    QImage black(3, 3, format);
    black.fill(Qt::black);
    QImage white(3, 3, format);
    white.fill(Qt::white);

    double difference = -1;
    QCOMPARE(compareImages(black, {}, 0, &difference), NullImage);
    QCOMPARE(compareImages(black, white.copy(0, 0, 2, 3), 0, &difference), DifferentSizes);
    QCOMPARE(difference, -1.0);
    QCOMPARE(compareImages(black, black, 0, &difference), WithinTolerance);
    QCOMPARE(difference, 0.0);
    QCOMPARE(compareImages(black, white, 99, &difference), OverTolerance);
    QCOMPARE(difference, 100.0);
}

void TestDrawing::toolLineCoversItsWay_data()
{
    QTest::addColumn<QLineF>("line");
    QTest::addColumn<bool>("stretch");
    QTest::addColumn<QRectF>("clip");
    QTest::addColumn<QRect>("drawn");

    const QRectF all;
    const QRectF middle(10, 0, 20, 40);
    QTest::newRow("stretched") << QLineF(5, 10, 35, 10) << true << all << QRect(5, 10, 30, 2);
    QTest::newRow("repeated") << QLineF(5, 10, 34, 10) << false << all << QRect(5, 10, 30, 2);
    QTest::newRow("backwards") << QLineF(35, 10, 5, 10) << true << all << QRect(5, 10, 30, 2);
    QTest::newRow("upright") << QLineF(10, 35, 10, 5) << true << all << QRect(10, 5, 2, 30);
    QTest::newRow("one end outside")
        << QLineF(5, 10, 20, 10) << true << middle << QRect(10, 10, 10, 2);
    QTest::newRow("both ends outside")
        << QLineF(-90, 10, 200, 10) << true << middle << QRect(10, 10, 20, 2);
    QTest::newRow("beside") << QLineF(-90, 50, 200, 50) << true << middle << QRect();
}

void TestDrawing::toolLineCoversItsWay()
{
    QFETCH(QLineF, line);
    QFETCH(bool, stretch);
    QFETCH(QRectF, clip);
    QPixmap pattern(3, 2);
    pattern.fill(Qt::black);
    QImage image(60, 60, QImage::Format_Mono);
    image.fill(Qt::color1);
    QPainter painter(&image);
    drawToolLine(line.p1(), line.p2(), pattern, stretch, &painter, clip);
    painter.end();
    QTEST(QRegion(QBitmap::fromImage(image)).boundingRect(), "drawn");
}

void TestDrawing::everyCursorHasAPicture()
{
    for (int type = ArrowDiagonalLeft; type <= Rotation315; ++type)
        QVERIFY2(!toolCursorPixmap(ToolCursorType(type)).isNull(), QByteArray::number(type));
    QVERIFY(toolCursorPixmap(ToolCursorType(Rotation315 + 1)).isNull());
}

TEST_CLASS(TestDrawing)
#include "tst_drawing.moc"
