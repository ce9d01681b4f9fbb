#include "bridge/enginekeys.h"
#include "bridge/keystoningpoints.h"
#include "controls/bubblesliders.h"
#include "corrections/basecorrectionsettings.h"
#include "corrections/correctionids.h"
#include "corrections/opencorrections.h"
#include "support/testsuite.h"
#include "tools/common/edge.h"
#include "tools/common/rectanglenode.h"
#include "tools/horizon/horizoncorrection.h"
#include "tools/perspective/keystoningcorrection.h"

#include <QAbstractButton>

#include <cmath>

namespace {

/// A house that leans by 5 degrees, and both panels.
class LeaningHouse : public OpenCorrections
{
public:
    LeaningHouse()
        : m_horizon(add(std::make_unique<CHorizonCorrection>())),
          m_panels{
              std::unique_ptr<QWidget>(m_horizon->createSettingsWidget(nullptr)),
              std::unique_ptr<QWidget>(
                  add(std::make_unique<CKeystoningCorrection>())->createSettingsWidget(nullptr)),
          }
    {
        start();
        openHouse(m_camera);
    }

    void tick(const QString &panel, bool on = true)
    {
        act(panel, on ? UserAction::ModuleActivate : UserAction::ModuleDeactivate);
    }
    void click(const char *button)
    {
        for (const auto &panel : m_panels) {
            if (auto *found = panel->findChild<QAbstractButton *>(button))
                found->click();
        }
        render();
    }
    void rotate(double angle)
    {
        m_horizon->rotationAngleIncremented(angle);
        render();
    }
    void moveRotationSlider(double angle)
    {
        m_panels[0]->findChild<CFloatBubbleCESlider *>("angleSlider")->setValue(angle, true);
        render();
    }
    void moveSlider(CCEDualString parameter, int value)
    {
        for (auto *slider : m_panels[1]->findChildren<CIntegerBubbleCESlider *>()) {
            if (slider->getCEParameter() == parameter)
                slider->setValue(value, true);
        }
        render();
    }
    void drawPlumbLines()
    {
        QList<QPointF> ends;
        for (const auto &[x, y] : {std::pair(-0.2, -0.2), {-0.2, 0.2}, {0.2, 0.2}, {0.2, -0.2}}) {
            const Juv::PointD end = m_camera.see(x, y);
            ends += {end.x / m_camera.canvas.width, end.y / m_camera.canvas.height};
        }
        correct({{CeKeys::KeystoningActive, true},
                 {CeKeys::KeystoningMode, CeKeys::Parallel},
                 {CeKeys::KeystoningPoints, CeUtils::keystoingPointsToArray(ends)}});
    }
    void dragAPoint()
    {
        for (const QGraphicsItem *item : scene.items()) {
            const auto *node = dynamic_cast<const CRectangleNode *>(item);
            if (node && node->isVisible())
                return drag(node->pos(), node->pos() + QPointF(40, 30));
        }
    }

    /// The slope of the house, in degrees clockwise.
    double slope() const
    {
        const QList<QPointF> ends = seen({m_camera.see(-0.2, 0), m_camera.see(0.2, 0)});
        return ::slope({ends[0].x(), ends[0].y()}, {ends[1].x(), ends[1].y()});
    }
    /// Where some places of the stored picture are.
    QList<QPointF> places() const { return seen({{100, 100}, {1100, 200}, {300, 700}}); }

private:
    QList<QPointF> seen(std::initializer_list<Juv::PointD> stored) const
    {
        QList<QPointF> points;
        for (const Juv::PointD point : stored)
            points += {point.x, point.y};
        return engine.convertPointsWithCE(points, ConversionDirection::InitialToAfter);
    }

    const TestCamera m_camera{.pitch = 10, .roll = 5};
    CHorizonCorrection *m_horizon;
    std::unique_ptr<QWidget> m_panels[2];
};

using Steps = std::function<void(LeaningHouse &)>;

} // namespace

/// What perspective and horizon know of each other.
class TestPerspectiveAndHorizon : public QObject
{
    Q_OBJECT

private slots:
    void slopes_data();
    void slopes();
    void cancelledTool_data();
    void cancelledTool();
};

void TestPerspectiveAndHorizon::slopes_data()
{
    QTest::addColumn<Steps>("steps");
    QTest::addColumn<double>("slope");
    const auto add = [](const char *name, double slope, const Steps &steps) {
        QTest::newRow(name) << steps << slope;
    };
    const auto setIntensity = [](LeaningHouse &house, int intensity) {
        house.moveSlider(CeKeys::KeystoningBlendingIntensity, intensity);
    };
    add("levelled, then a weaker perspective", 0, [=](LeaningHouse &house) {
        house.rotate(-5);
        house.tick(CorrectionIds::Keystoning);
        setIntensity(house, 40);
    });
    add("levelled, then no perspective left", 0, [=](LeaningHouse &house) {
        house.rotate(-5);
        house.tick(CorrectionIds::Keystoning);
        setIntensity(house, 0);
    });
    const auto weakenBesideAutomaticHorizon = [=](LeaningHouse &house) {
        house.tick(CorrectionIds::Horizon);
        house.tick(CorrectionIds::Keystoning);
        setIntensity(house, 40);
    };
    add("levelled automatically, then a weaker perspective", 0, weakenBesideAutomaticHorizon);
    add("the same, then turned by hand", 2, [=](LeaningHouse &house) {
        weakenBesideAutomaticHorizon(house);
        house.rotate(2);
    });
    add("the same, then the whole perspective", 2, [=](LeaningHouse &house) {
        weakenBesideAutomaticHorizon(house);
        house.rotate(2);
        setIntensity(house, 100);
    });
    add("no perspective left, and turned later", 8, [=](LeaningHouse &house) {
        house.tick(CorrectionIds::Keystoning);
        house.rotate(3);
        setIntensity(house, 0);
    });
    add("horizon off again, and its slider moved later", 5, [=](LeaningHouse &house) {
        house.tick(CorrectionIds::Keystoning);
        house.tick(CorrectionIds::Horizon);
        house.tick(CorrectionIds::Horizon, false);
        setIntensity(house, 40);
        house.moveRotationSlider(2);
    });
    add("horizon off again, and turned beside a new perspective", 2, [](LeaningHouse &house) {
        house.tick(CorrectionIds::Horizon);
        house.tick(CorrectionIds::Horizon, false);
        house.tick(CorrectionIds::Keystoning);
        house.rotate(2);
    });
    add("levelled, horizon off, and turned beside a weaker perspective", 5,
        [=](LeaningHouse &house) {
            house.rotate(-5);
            house.tick(CorrectionIds::Keystoning);
            setIntensity(house, 40);
            house.tick(CorrectionIds::Horizon, false);
            house.rotate(2);
        });
    add("automatic horizon on and off", 0, [](LeaningHouse &house) {
        house.rotate(4);
        house.drawPlumbLines();
        house.click("horizonAutoTool");
        house.click("horizonAutoTool");
    });
    const auto turnAndSwitchOff = [](LeaningHouse &house) {
        house.click("keystoningAutoTool");
        house.rotate(5);
        house.tick(CorrectionIds::Keystoning, false);
    };
    add("automatic perspective once more", 0, [=](LeaningHouse &house) {
        turnAndSwitchOff(house);
        house.click("keystoningAutoTool");
    });
    add("perspective back by its tick", 5, [=](LeaningHouse &house) {
        turnAndSwitchOff(house);
        house.tick(CorrectionIds::Keystoning);
    });
    add("perspective back by a slider", 5, [=](LeaningHouse &house) {
        turnAndSwitchOff(house);
        house.moveSlider(CeKeys::KeystoningUpDown, 1);
    });
    add("automatic perspective after its sliders", 5, [](LeaningHouse &house) {
        house.click("keystoningAutoTool");
        house.rotate(5);
        house.moveSlider(CeKeys::KeystoningUpDown, 20);
        house.click("keystoningAutoTool");
    });
}

void TestPerspectiveAndHorizon::slopes()
{
    QFETCH(Steps, steps);
    QFETCH(double, slope);
    LeaningHouse house;
    QVERIFY(std::abs(house.slope() - 5) < 0.5);
    steps(house);
    QVERIFY2(std::abs(house.slope() - slope) < 0.5, qPrintable(QString::number(house.slope())));
}

void TestPerspectiveAndHorizon::cancelledTool_data()
{
    QTest::addColumn<Steps>("before");
    QTest::addColumn<Steps>("meanwhile");
    const auto nothing = [](LeaningHouse &) {};
    const auto correct = [](LeaningHouse &house) {
        house.click("keystoningAutoTool");
        house.rotate(6);
    };
    const auto turn = [](LeaningHouse &house) {
        house.engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::RotateRight,
                                                            false);
        house.render();
    };
    QTest::newRow("corrected") << Steps(correct) << Steps(nothing);
    QTest::newRow("corrected, then turned") << Steps([=](LeaningHouse &house) {
        correct(house);
        turn(house);
    }) << Steps(nothing);
    QTest::newRow("turned beside the open tool") << Steps(correct) << Steps(turn);
}

/// It leaves the picture as without it.
void TestPerspectiveAndHorizon::cancelledTool()
{
    QFETCH(Steps, before);
    QFETCH(Steps, meanwhile);
    QList<QPointF> places[2];
    for (const bool isToolUsed : {false, true}) {
        LeaningHouse house;
        before(house);
        if (isToolUsed) {
            house.click("verticalTool");
            house.dragAPoint();
        }
        meanwhile(house);
        if (isToolUsed)
            house.act(CorrectionIds::Keystoning, UserAction::CorrectionCancel);
        places[isToolUsed] = house.places();
    }
    QCOMPARE(places[0].size(), 3); // none when the corrections yield no picture
    for (int i = 0; i < places[0].size(); ++i)
        QVERIFY((places[1][i] - places[0][i]).manhattanLength() < 0.1);
}

TEST_CLASS(TestPerspectiveAndHorizon)
#include "tst_perspectiveandhorizon.moc"
