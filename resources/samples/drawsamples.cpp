// Draws the pictures with which people try the program before they open their own.
//
//   drawsamples <folder>

#include <QDir>
#include <QGuiApplication>
#include <QImage>
#include <QLinearGradient>
#include <QPainter>
#include <QPainterPath>
#include <QRandomGenerator>

#include <cmath>

namespace {

constexpr QSize kSize(2400, 1600);

/// The same pictures at every build.
QRandomGenerator &chance()
{
    static QRandomGenerator s_generator(5);
    return s_generator;
}

QColor varied(const QColor &color, int amount)
{
    return color.lighter(100 + chance().bounded(-amount, amount + 1));
}

void paintSky(QPainter &painter, const QRectF &area, const QColor &above, const QColor &below)
{
    QLinearGradient light(area.topLeft(), area.bottomLeft());
    light.setColorAt(0, above);
    light.setColorAt(1, below);
    painter.fillRect(area, light);
    for (int i = 0; i < 160; ++i) { // thin clouds
        const qreal x = chance().bounded(area.width());
        const qreal y = area.top() + chance().bounded(area.height() * 0.7);
        painter.setPen(Qt::NoPen);
        painter.setBrush(QColor(255, 255, 255, 9));
        painter.drawEllipse(QPointF(x, y), 60 + chance().bounded(320), 8 + chance().bounded(26));
    }
}

void paintWindow(QPainter &painter, const QRectF &frame)
{
    painter.fillRect(frame.adjusted(-9, -12, 9, 20), QColor(232, 224, 208)); // stone around it
    QLinearGradient glass(frame.topLeft(), frame.bottomRight());
    glass.setColorAt(0, varied(QColor(96, 118, 140), 25));
    glass.setColorAt(1, varied(QColor(38, 48, 60), 25));
    painter.fillRect(frame, glass);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QPen(QColor(245, 242, 235), 7));
    painter.drawRect(frame);
    painter.drawLine(QPointF(frame.center().x(), frame.top()),
                     QPointF(frame.center().x(), frame.bottom()));
    const qreal bar = frame.top() + frame.height() * 0.35;
    painter.drawLine(QPointF(frame.left(), bar), QPointF(frame.right(), bar));
}

/// A front of 2000 x 1500, seen straight on.
void paintHouse(QPainter &painter)
{
    const QRectF wall(0, 0, 2000, 1500);
    painter.fillRect(wall, QColor(198, 150, 112));
    for (int y = 0; y < 1500; y += 15) { // bricks
        for (int x = y % 30 ? -20 : 0; x < 2000; x += 40)
            painter.fillRect(QRect(x, y, 38, 13) & wall.toRect(), varied(QColor(186, 124, 92), 9));
    }
    painter.fillRect(QRectF(-40, -50, 2080, 60), QColor(226, 216, 198)); // cornice
    for (int floor = 0; floor < 4; ++floor) {
        const qreal top = 80 + floor * 350;
        painter.fillRect(QRectF(0, top - 45, 2000, 14), QColor(222, 210, 190));
        for (int column = 0; column < 7; ++column) {
            const bool isDoor = floor == 3 && column == 3;
            const QRectF frame(90 + column * 272, top, 168, isDoor ? 370 : 220);
            paintWindow(painter, frame);
        }
    }
}

/// Taken from below: its upright lines lean together.
void paintLeaningHouse(QPainter &painter)
{
    paintSky(painter, QRectF(QPointF(), kSize), QColor(92, 138, 188), QColor(214, 226, 234));
    QLinearGradient street(0, 1120, 0, 1600);
    street.setColorAt(0, QColor(128, 126, 124));
    street.setColorAt(1, QColor(84, 82, 82));
    painter.fillRect(0, 1120, 2400, 480, street);
    const QPolygonF front{QPointF(0, 0), QPointF(2000, 0), QPointF(2000, 1500), QPointF(0, 1500)};
    const QPolygonF seen{QPointF(700, 210), QPointF(1730, 238), QPointF(1850, 1150),
                         QPointF(590, 1135)};
    QTransform perspective;
    QTransform::quadToQuad(front, seen, perspective);
    painter.setTransform(perspective);
    paintHouse(painter);
}

/// The camera was held askew.
void paintTiltedSea(QPainter &painter)
{
    painter.translate(kSize.width() / 2, kSize.height() / 2);
    painter.rotate(4.5);
    const QRectF sky(-1500, -1100, 3000, 1180);
    paintSky(painter, sky, QColor(74, 104, 152), QColor(252, 214, 170));
    const QRectF sea(-1500, 80, 3000, 1100);
    QLinearGradient water(sea.topLeft(), sea.bottomLeft());
    water.setColorAt(0, QColor(148, 152, 162));
    water.setColorAt(1, QColor(22, 44, 68));
    painter.fillRect(sea, water);
    for (int i = 0; i < 5200; ++i) { // waves, smaller with the distance
        const qreal nearness = std::pow(chance().generateDouble(), 1.6);
        const QPointF place(sea.left() + chance().bounded(sea.width()),
                            sea.top() + 4 + nearness * sea.height());
        const QColor light(255, 226, 190, 18 + chance().bounded(40));
        painter.setPen(QPen(light, 1 + 5 * nearness, Qt::SolidLine, Qt::RoundCap));
        painter.drawLine(place, place + QPointF(12 + 130 * nearness, 0));
    }
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(48, 52, 62));
    painter.drawPolygon(QPolygonF{{-560, 62}, {-470, 96}, {-190, 96}, {-120, 58}}); // a boat
    painter.drawRect(QRectF(-352, -170, 9, 240));
    painter.setBrush(QColor(238, 232, 220));
    painter.drawPolygon(QPolygonF{{-336, -165}, {-336, 44}, {-170, 44}});
    painter.drawPolygon(QPolygonF{{-360, -130}, {-360, 44}, {-480, 44}});
}

void paintBall(QPainter &painter, QPointF centre, qreal radius, qreal stretch, const QColor &color)
{
    painter.save();
    painter.translate(centre);
    painter.scale(stretch, 1);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(0, 0, 0, 60));
    painter.drawEllipse(QPointF(0, radius), radius, radius * 0.16);
    QRadialGradient light(-radius * 0.35, -radius * 0.4, radius * 1.5);
    light.setColorAt(0, color.lighter(165));
    light.setColorAt(0.45, color);
    light.setColorAt(1, color.darker(260));
    painter.setBrush(light);
    painter.drawEllipse(QPointF(), radius, radius);
    painter.restore();
}

/// A wide-angle lens draws round things at the edge as eggs.
void paintWideRoom(QPainter &painter)
{
    const QRectF back(820, 470, 760, 520);
    const QRectF whole(QPointF(), kSize);
    const auto side = [&painter](const QPolygonF &area, const QColor &color) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(color);
        painter.drawPolygon(area);
    };
    side({whole.topLeft(), whole.topRight(), back.topRight(), back.topLeft()}, {236, 232, 224});
    side({whole.topLeft(), back.topLeft(), back.bottomLeft(), whole.bottomLeft()}, {204, 196, 182});
    side({whole.topRight(), back.topRight(), back.bottomRight(), whole.bottomRight()},
         {214, 206, 192});
    side({whole.bottomLeft(), back.bottomLeft(), back.bottomRight(), whole.bottomRight()},
         {142, 104, 74});
    painter.fillRect(back, QColor(226, 220, 208));
    painter.setPen(QPen(QColor(104, 74, 50), 4));
    for (int i = 0; i <= 14; ++i) { // boards of the floor
        const qreal part = i / 14.0;
        painter.drawLine(QPointF(back.left() + part * back.width(), back.bottom()),
                         QPointF(part * whole.width(), whole.bottom()));
    }
    paintWindow(painter, QRectF(1080, 560, 240, 270));
    for (int i = 0; i < 7; ++i) {
        const qreal x = 170 + i * 343;
        const qreal offAxis = (x - kSize.width() / 2) / 1080; // as a 20 mm lens sees them
        paintBall(painter, {x, 1310}, 118, std::sqrt(1 + offAxis * offAxis),
                  QColor::fromHsv((i * 51) % 360, 190, 200));
    }
}

/// Film has grain, and without it the sky shows steps.
void addGrain(QImage &picture)
{
    for (int y = 0; y < picture.height(); ++y) {
        uchar *line = picture.scanLine(y);
        for (int x = 0; x < 3 * picture.width(); ++x)
            line[x] = uchar(qBound(0, line[x] + chance().bounded(-4, 5), 255));
    }
}

bool draw(const QString &path, void (*paint)(QPainter &))
{
    QImage picture(kSize, QImage::Format_RGB888);
    picture.fill(Qt::black);
    QPainter painter(&picture);
    painter.setRenderHints(QPainter::Antialiasing);
    paint(painter);
    painter.end();
    addGrain(picture);
    return picture.save(path, "JPG", 88);
}

} // namespace

int main(int argc, char *argv[])
{
    const QGuiApplication application(argc, argv);
    if (argc != 2)
        return 2;
    const QDir folder(QString::fromLocal8Bit(argv[1]));
    const bool done = QDir().mkpath(folder.path()) &&
                      draw(folder.filePath("Leaning house.jpg"), paintLeaningHouse) &&
                      draw(folder.filePath("Tilted sea.jpg"), paintTiltedSea) &&
                      draw(folder.filePath("Wide room.jpg"), paintWideRoom);
    return done ? 0 : 1;
}
