#include "bridge/enginekeys.h"
#include "corrections/correctionids.h"
#include "corrections/opencorrections.h"
#include "corrections/plainmodule.h"
#include "kit/modaldialog.h"
#include "support/testsuite.h"
#include "tools/common/edge.h"
#include "tools/common/rectanglenode.h"
#include "tools/horizon/horizoncorrection.h"
#include "tools/horizon/horizonsettings.h"

#include <QAbstractButton>
#include <QLabel>

#include <cmath>

using Horizon::Tool;

namespace {

/// A picture with the horizon tool.
class OpenHorizon : public OpenCorrections
{
public:
    explicit OpenHorizon(int orientationTag = 1)
        : OpenCorrections(orientationTag), module(add(std::make_unique<CHorizonCorrection>()))
    {
        add(std::make_unique<PlainModule>(CorrectionIds::Keystoning));
        panel.reset(module->createSettingsWidget(nullptr));
        start();
    }

    void openTool(const QString &word = "HorizontalCorrection")
    {
        act(CorrectionIds::Horizon, UserAction::SpecificCorrectionActivated, word);
    }
    CEdge *edge() const
    {
        for (QGraphicsItem *item : scene.items()) {
            if (auto *found = dynamic_cast<CEdge *>(item); found && found->isVisible())
                return found;
        }
        return nullptr;
    }
    QAbstractButton *automatic() const
    {
        return panel->findChild<QAbstractButton *>("horizonAutoTool");
    }
    QLineF line() const { return {edge()->from()->pos(), edge()->to()->pos()}; }
    CHorizonCorrection *module;
    std::unique_ptr<QWidget> panel;
};

} // namespace

class TestHorizonCorrection : public QObject
{
    Q_OBJECT

private slots:
    void angles_data();
    void angles();
    void levelsTheLine_data();
    void levelsTheLine();
    void turnsAsSeen_data();
    void turnsAsSeen();
    void mirroredPictureLeansTheOtherWay();
    void firstActivationIsAutomatic();
    void losesWhatWasLevel();
    void resetLeavesThePerspective();
    void findsNothing();
    void firstStepOfTheSliderCounts();
    void swiftlyDrawnLineCounts();
    void interruptedDrawingGoesBack();
    void cancelled();
};

void TestHorizonCorrection::angles_data()
{
    QTest::addColumn<QLineF>("line");
    QTest::addColumn<Tool>("tool");
    QTest::addColumn<double>("angle");
    QTest::newRow("right end up") << QLineF(0, 10, 100, 0) << Tool::LevelLine << 5.7106;
    QTest::newRow("drawn the other way") << QLineF(100, 0, 0, 10) << Tool::LevelLine << 5.7106;
    QTest::newRow("right end down") << QLineF(0, 0, 100, 10) << Tool::LevelLine << -5.7106;
    QTest::newRow("lower end right") << QLineF(0, 0, 10, 100) << Tool::PlumbLine << 5.7106;
    QTest::newRow("lower end left") << QLineF(0, 100, 10, 0) << Tool::PlumbLine << -5.7106;
    QTest::newRow("no line") << QLineF(5, 5, 5, 5) << Tool::LevelLine << 0.0;
}

void TestHorizonCorrection::angles()
{
    QFETCH(QLineF, line);
    QFETCH(Tool, tool);
    QFETCH(double, angle);
    QVERIFY(std::abs(Horizon::angleFromLine(line, tool) - angle) < 1e-4);
}

void TestHorizonCorrection::levelsTheLine_data()
{
    QTest::addColumn<QString>("word");
    QTest::addColumn<int>("orientation");
    QTest::addColumn<Juv::Dictionary>("others");
    const Juv::Dictionary perspective{{"KeystoningActive", true}, {"KeystoningUpDown", 40}};
    const Juv::Dictionary ratio{{"KeystoningActive", true}, {"KeystoningHVRatio", 40}};
    for (const char *word : {"HorizontalCorrection", "VerticalCorrection"}) {
        const auto add = [&](const char *name, int orientation, const Juv::Dictionary &others) {
            QTest::addRow("%s, %s", word, name) << QString(word) << orientation << others;
        };
        add("alone", 1, {});
        add("with perspective", 1, perspective);
        add("with a ratio", 1, ratio);
        add("mirrored", 2, {});
        add("mirrored, with a ratio", 5, ratio);
        add("portrait, with a ratio", 6, ratio);
    }
}

void TestHorizonCorrection::levelsTheLine()
{
    QFETCH(QString, word);
    QFETCH(int, orientation);
    QFETCH(Juv::Dictionary, others);
    OpenHorizon open(orientation);
    if (others.Count() > 0)
        open.correct(others);
    open.openTool(word);
    const QLineF first = open.line();
    open.drag(first.p2(), first.p2() + QPointF(35, -45));
    QVERIFY(std::abs(open.module->intermediateRotationAngle()) > 1);
    QCOMPARE(open.module->rotationAngle(), 0);
    std::unique_ptr<CBaseCorrectionToolPane> pane(open.module->createToolPaneWidget(nullptr));
    emit pane->preview();
    open.render();
    QVERIFY(std::abs(Horizon::angleFromLine(open.line(), open.module->tool())) < 0.1);
}

void TestHorizonCorrection::turnsAsSeen_data()
{
    QTest::addColumn<int>("orientation");
    for (int orientation = 1; orientation <= 8; ++orientation)
        QTest::addRow("%d", orientation) << orientation;
}

void TestHorizonCorrection::turnsAsSeen()
{
    QFETCH(int, orientation);
    OpenHorizon open(orientation);
    const auto turn = [&] {
        const QList<QPointF> ends = open.engine.convertPointsWithCE(
            {{300, 300}, {500, 300}}, ConversionDirection::BeforeToAfter);
        return -Horizon::angleFromLine({ends[0], ends[1]}, Tool::LevelLine);
    };
    open.module->rotationAngleIncremented(1.5);
    open.module->rotationAngleIncremented(0.5);
    QVERIFY(std::abs(turn() - 2) < 0.01);
    static_cast<CHorizonSettings *>(open.panel.get())
        ->sliderValueChanged(CeKeys::KeystoningHorizon, -7.0);
    QVERIFY(std::abs(turn() + 7) < 0.01);
    open.module->rotationAngleIncremented(-100);
    QCOMPARE(open.module->rotationAngle(), -90);
}

void TestHorizonCorrection::mirroredPictureLeansTheOtherWay()
{
    OpenHorizon open;
    open.act(CorrectionIds::Horizon, UserAction::ModuleActivate, {});
    open.module->setRotationAngle(5);
    QSignalSpy announced(open.module, &CHorizonCorrection::onRotationAngleWasChanged);
    open.engine.changeImageOrientationFromCurrentState(ImageOrientation::Action::FlipHorizontally,
                                                       false);
    open.render();
    QCOMPARE(open.module->rotationAngle(), -5.0);
    QCOMPARE(announced.last().first().toDouble(), -5.0);
    open.openTool();
    QCOMPARE(open.engine.getCEParameter(CeKeys::KeystoningHorizon).AsDouble(), 5.0);
}

void TestHorizonCorrection::firstActivationIsAutomatic()
{
    OpenHorizon open;
    open.openHouse({{1200, 800}, 1000, 0, 0, 4});
    open.act(CorrectionIds::Horizon, UserAction::ModuleActivate);
    QVERIFY(open.automatic()->isChecked());
    QVERIFY(std::abs(std::abs(open.module->rotationAngle()) - 4) < 0.5);
    open.automatic()->click();
    QCOMPARE(open.module->rotationAngle(), 0);
    open.act(CorrectionIds::Horizon, UserAction::ModuleDeactivate);
    open.act(CorrectionIds::Horizon, UserAction::ModuleActivate);
    QVERIFY(!open.automatic()->isChecked());
}

void TestHorizonCorrection::losesWhatWasLevel()
{
    OpenHorizon open;
    open.openHouse({{1200, 800}, 1000, 0, 0, 4});
    open.act(CorrectionIds::Horizon, UserAction::ModuleActivate);
    QVERIFY(open.module->rotationAngle() != 0);
    QImage sky(1200, 800, QImage::Format_RGB32);
    sky.fill(Qt::blue);
    open.openPicture(sky);
    open.render();
    QVERIFY(!open.engine.getAutoValue(AutoValueType::Horizon, nullptr).isValid());
    QCOMPARE(open.module->rotationAngle(), 0);
}

// Though that was found in a levelled picture.
void TestHorizonCorrection::resetLeavesThePerspective()
{
    OpenHorizon open;
    open.openHouse({{1200, 800}, 1000, 6, 4, 4});
    open.act(CorrectionIds::Horizon, UserAction::ModuleActivate);
    open.module->setRotationAngle(5);
    open.correct({{"KeystoningActive", true}, {"KeystoningMode", "Auto"}});
    const QSize plumb = open.engine.getSizeOfProcessedResultImage();
    open.module->setRotationAngle(8);
    open.render();
    QVERIFY(open.engine.getSizeOfProcessedResultImage() != plumb);
    open.act(CorrectionIds::Horizon, UserAction::ModuleReset);
    QCOMPARE(open.engine.getSizeOfProcessedResultImage(), plumb);
}

void TestHorizonCorrection::findsNothing()
{
    OpenHorizon open;
    QString warning;
    onModalDialog([&](QDialog &dialog) {
        warning = dialog.findChild<QLabel *>("textLabel")->text();
        dialog.reject();
    });
    open.automatic()->click();
    QVERIFY(warning.contains("horizon"));
    QVERIFY(!open.automatic()->isChecked());
    QVERIFY(!open.engine.isPictureChanged());
}

void TestHorizonCorrection::firstStepOfTheSliderCounts()
{
    OpenHorizon open;
    QVERIFY(!open.module->isModuleEnabled());
    static_cast<CHorizonSettings *>(open.panel.get())
        ->sliderValueChanged(CeKeys::KeystoningHorizon, 3.0);
    QVERIFY(open.module->isModuleEnabled());
    QCOMPARE(open.module->rotationAngle(), 3);
    QCOMPARE(open.engine.getCEParameter(CeKeys::KeystoningHorizon).AsDouble(), 3);
    open.act(CorrectionIds::Horizon, UserAction::ModuleDeactivate);
    QVERIFY(!open.engine.isPictureChanged());
    open.act(CorrectionIds::Horizon, UserAction::ModuleActivate);
    QCOMPARE(open.engine.getCEParameter(CeKeys::KeystoningHorizon).AsDouble(), 3);
    open.act(CorrectionIds::Horizon, UserAction::ModuleReset);
    QVERIFY(!open.engine.isPictureChanged());
}

// The mouse may report a single move.
void TestHorizonCorrection::swiftlyDrawnLineCounts()
{
    OpenHorizon open;
    open.openTool();
    open.press({300, 200});
    open.moveTo({700, 240});
    QTest::mouseRelease(open.view.viewport(), Qt::LeftButton, {},
                        open.view.mapFromScene(QPointF(700, 240)));
    QVERIFY(std::abs(open.module->rotationAngle() + 5.7) < 0.1);
}

void TestHorizonCorrection::interruptedDrawingGoesBack()
{
    OpenHorizon open;
    open.openTool();
    for (const bool isMoved : {false, true}) {
        const QLineF before = open.line();
        open.press({300, 200});
        open.moveTo({500, 220});
        open.moveTo({700, 240});
        QVERIFY(open.line() != before);
        open.openAnotherWindow();
        QVERIFY(QLineF(open.line().p1(), before.p1()).length() < 0.1);
        QVERIFY(QLineF(open.line().p2(), before.p2()).length() < 0.1);
        // The next move is one of the old line, which waits for a preview.
        open.drag(before.p2(), before.p2() + QPointF(0, -30));
        QCOMPARE(open.module->rotationAngle(), 0);
        QVERIFY(isMoved || open.module->intermediateRotationAngle() > 1);
    }
}

void TestHorizonCorrection::cancelled()
{
    OpenHorizon open;
    open.openTool();
    // A new line, drawn on the picture, levels it at once.
    open.drag({300, 200}, {700, 240});
    QVERIFY(std::abs(open.module->rotationAngle() + 5.7) < 0.1);
    open.render();
    open.act(CorrectionIds::Horizon, UserAction::CorrectionCancel);
    QVERIFY(!open.edge());
    QCOMPARE(open.module->rotationAngle(), 0);
    QVERIFY(!open.engine.isPictureChanged());
}

TEST_CLASS(TestHorizonCorrection)
#include "tst_horizoncorrection.moc"
