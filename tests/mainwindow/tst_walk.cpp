#include "bridge/enginekeys.h"
#include "controls/ceslider.h"
#include "corrections/correctionids.h"
#include "corrections/outsidepanelwidget.h"
#include "editor/graphicspixmapitem.h"
#include "editor/undocontroller.h"
#include "support/testsuite.h"
#include "tools/common/horizoninforce.h"
#include "tools/perspective/perspectiveparameters.h"
#include "utils/loggedlines.h"
#include "utils/settings.h"
#include "utils/storagelocation.h"
#include "walksteps.h"

#include <QAbstractButton>
#include <QGraphicsScene>
#include <QGraphicsView>
#include <QPainter>
#include <QRandomGenerator>

namespace {

// ---- Pictures

// A house that leans back, so that there is something to straighten.
void drawHouse(const QString &path, const char *orientation)
{
    const QPolygonF front({{0, 0}, {12, 0}, {12, 8}, {0, 8}});
    QTransform lean;
    QVERIFY(QTransform::quadToQuad(front, QPolygonF({{150, 60}, {330, 70}, {420, 290}, {70, 280}}),
                                   lean));
    QImage picture(480, 320, QImage::Format_RGB32);
    picture.fill(QColor(150, 180, 210));
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setTransform(lean);
    painter.fillRect(front.boundingRect(), QColor(200, 170, 130));
    for (int i = 0; i < 24; ++i)
        painter.fillRect(QRectF(i % 6 * 2 + 0.5, i / 6 * 2 + 0.4, 1, 1.2),
                         QColor(60 + 5 * i, 50, 40));
    painter.end();
    picture.save(path, "jpg", 95);
    TestPictures::writeTags(path, {{"Exif.Image.Orientation", orientation}});
}

// The mean of all samples, 0 to 255
double difference(const QImage &a, const QImage &b)
{
    if (a.size() != b.size() || a.isNull())
        return 255;
    qint64 sum = 0;
    for (int y = 0; y < a.height(); ++y) {
        for (qsizetype x = 0; x < a.bytesPerLine(); ++x)
            sum += std::abs(a.constScanLine(y)[x] - b.constScanLine(y)[x]);
    }
    return double(sum) / a.sizeInBytes();
}

// ---- States

QStringList described(const QString &name, const QVariant &value)
{
    const QVariantMap inner = value.typeId() == QMetaType::QByteArray
                                  ? readStates(value.toByteArray())
                              : value.typeId() == QMetaType::QVariantMap ? value.toMap()
                                                                         : QVariantMap();
    if (inner.isEmpty()) {
        QString text;
        QDebug(&text) << value;
        QStringList parts = text.split(", ");
        for (QString &part : parts)
            part.prepend(name + ": ");
        return parts;
    }
    QStringList lines;
    for (auto entry = inner.cbegin(); entry != inner.cend(); ++entry)
        lines += described(name + '/' + entry.key(), entry.value());
    return lines;
}

/// All that undo brings back, and what the user sees of it.
struct Snapshot
{
    EditingState state;
    QStringList panels;
    QImage picture;

    /// Empty when they are the same.
    QString differenceFrom(const Snapshot &other) const
    {
        if (state != other.state || panels != other.panels) {
            // As text, numbers are rounded.
            const QString is = lines() - other.lines();
            const QString was = other.lines() - lines();
            if (!is.isEmpty() || !was.isEmpty())
                return "was " + was + "\n  is " + is;
        }
        const double pixels = difference(picture, other.picture);
        return pixels > 0.5 ? QString("the picture, by %1").arg(pixels) : QString();
    }

private:
    struct Lines : QStringList
    {
        QString operator-(const QStringList &others) const
        {
            QStringList left;
            std::copy_if(begin(), end(), std::back_inserter(left),
                         [&](const QString &line) { return !others.contains(line); });
            return left.join("\n     ");
        }
    };
    Lines lines() const
    {
        Lines lines;
        for (auto object = state.cbegin(); object != state.cend(); ++object)
            lines += described(object.key(), *object);
        lines += panels;
        return lines;
    }
};

} // namespace

/// A walk through the window, which is checked after each step.
class Walk
{
public:
    Walk();

    /// Does the next step. Returns what is wrong afterwards, empty for nothing.
    QString go(const WalkStep &step);
    WalkStep choose(QRandomGenerator &random) const
    {
        const quint32 verb = random.generate();
        const quint32 target = random.generate();
        return chooseWalkStep(m_program, verb, target, random.generate() >> 1);
    }

private:
    QString check();
    QString checkUndo();
    QString checkPanels();
    /// Waits until the window has nothing left to do. False when the view shows something else
    /// than a file would have.
    bool settle();
    QImage shown() const;
    const QImage &saved();
    Snapshot snapshot() const;

    Program m_program;
    CUndoController &m_undo = CUndoController::instance();
    QTimer m_dialogs;
    quint32 m_number = 0;
    bool m_isPreviewDue = false;
    bool m_isGeometryDue = false;
    QMap<int, Snapshot> m_history; // by the position in the stack of steps
    int m_position = 0;
    QString m_path;
    QByteArray m_savedState;
    QImage m_saved;
};

Walk::Walk()
{
    JUV_NAMESPACE::CSettings().remove({}); // what other walks have left
    QObject::connect(&m_dialogs, &QTimer::timeout, &m_dialogs, [this] { answerDialog(m_number); });
    m_dialogs.start(10);
    using Engine = IProcessEngine;
    const Engine *engine = &m_program.engine;
    QObject::connect(engine, &Engine::ceParamsChanged, &m_dialogs,
                     [this] { m_isPreviewDue = true; });
    QObject::connect(engine, &Engine::loResResultImageProcessed, &m_dialogs, [this] {
        m_isPreviewDue = false;
        m_isGeometryDue = true;
    });
    QObject::connect(engine, &Engine::transformOutParamsChanged, &m_dialogs,
                     [this] { m_isGeometryDue = false; });
    QObject::connect(engine, &Engine::processingError, &m_dialogs,
                     [this] { m_isPreviewDue = m_isGeometryDue = false; });

    drawHouse(m_program.path("a.jpg"), "1");
    drawHouse(m_program.path("b.jpg"), "6");
    m_program.window.resize(1400, 900);
    m_program.window.activateWindow();
    m_program.open("a.jpg");
    settle();
    loggedLines();
}

QString Walk::go(const WalkStep &step)
{
    m_number = step.number;
    if (!takeWalkStep(m_program, step))
        return {};
    const QString fault = check();
    QStringList failedChecks = loggedLines();
    failedChecks.removeIf([](const QString &line) { return !line.startsWith("E "); });
    return fault + failedChecks.join('\n');
}

bool Walk::settle()
{
    QTest::qWait(1); // what was closed is deleted
    return QTest::qWaitFor(
        [this] {
            return m_program.action("actionFitToZoom")->isEnabled() && // no picture is loading
                   !m_program.engine.isProcessingActive() && !m_isPreviewDue && !m_isGeometryDue &&
                   m_program.window.centralWidget()->isEnabled() &&
                   !QApplication::activeModalWidget() && difference(shown(), saved()) < 0.05;
        },
        kPatience);
}

QImage Walk::shown() const
{
    const QGraphicsScene *scene =
        m_program.window.findChild<QGraphicsView *>("graphicsViewDAfter")->scene();
    QImage image(scene->sceneRect().size().toSize(), QImage::Format_RGB32);
    image.fill(Qt::black);
    QPainter painter(&image);
    for (QGraphicsItem *item : scene->items(Qt::AscendingOrder)) {
        auto *pixmap = dynamic_cast<CGraphicsPixmapItem *>(item);
        if (!pixmap)
            continue;
        painter.setTransform(pixmap->sceneTransform());
        pixmap->paint(&painter, nullptr, nullptr);
    }
    return image;
}

const QImage &Walk::saved()
{
    const QByteArray state = m_program.engine.serialize();
    if (std::exchange(m_savedState, state) != state || m_saved.isNull()) {
        const PixelDataPtr pixels = m_program.engine.processOpenedImageForPS();
        m_saved = pixels ? pixels.qImageRef().convertToFormat(QImage::Format_RGB32) : QImage();
    }
    return m_saved;
}

Snapshot Walk::snapshot() const
{
    Snapshot snapshot{.state = {}, .panels = shownByPanels(m_program), .picture = shown()};
    for (const ISerializableInterface *object : m_undo.objects())
        snapshot.state.insert(object->identifier(), object->serialize());
    return snapshot;
}

QString Walk::check()
{
    if (!settle())
        return QString("The view isn't what a save renders (%1, due %2 %3)")
            .arg(difference(shown(), saved()))
            .arg(m_isPreviewDue)
            .arg(m_isGeometryDue);
    if (const QString fault = checkPanels(); !fault.isEmpty())
        return fault;
    if (std::exchange(m_path, m_program.engine.currentFilePath()) != m_path)
        m_history.clear();
    return checkUndo();
}

QString Walk::checkUndo()
{
    const int position = m_undo.stack()->index();
    const Snapshot now = snapshot();
    if (position > std::exchange(m_position, position) + 1)
        m_history.remove(position - 1); // nobody has seen what was between the two
    m_history[position] = now;
    if (position == 0)
        return {};
    const QString name = m_undo.stack()->undoText();
    m_undo.undo();
    if (!settle())
        return "After undo of " + name + " the view isn't what a save renders";
    const QString undone = m_history.contains(position - 1)
                               ? snapshot().differenceFrom(m_history[position - 1])
                               : QString();
    if (!undone.isEmpty())
        return "Undo of " + name + " leaves a difference:\n  " + undone;
    m_undo.redo();
    if (!settle())
        return "After redo of " + name + " the view isn't what a save renders";
    const QString redone = snapshot().differenceFrom(now);
    return redone.isEmpty() ? QString()
                            : "Undo and redo of " + name + " leave a difference:\n  " + redone;
}

QString Walk::checkPanels()
{
    IProcessEngine &engine = m_program.engine;
    QStringList faults;
    for (const auto *panel : m_program.window.findChildren<COutsidePanelWidget *>()) {
        for (const CESlider *slider : panel->findChildren<CESlider *>()) {
            // The horizon's shows what its lines propose.
            if (!panel->isModuleEnabled() || !slider->isVisibleTo(panel) ||
                m_program.corrections.currentCorrectionID() == CorrectionIds::Horizon)
                continue;
            const ImageOrientation orientation = engine.currentImageOrientation();
            auto [key, sign] =
                Keystoning::mapSliderParamsAccordingRotation(slider->getCEParameter(), orientation);
            if (key == CeKeys::KeystoningHorizon && orientation.isMirrored())
                sign = -1;
            const Juv::Value value = key == CeKeys::KeystoningHorizon
                                         ? Juv::Value(std::clamp(horizonAngle(engine), -90., 90.))
                                         : engine.getCEParameter(key);
            if (value.IsNumber() &&
                std::abs(sign * value.AsDouble() - slider->getValue().toDouble()) > 0.051)
                faults += QString("%1 is %2, its slider %3")
                              .arg(key.toString())
                              .arg(value.AsDouble())
                              .arg(slider->getValue().toDouble());
        }
    }
    const auto checkButton = [&](const char *name, bool on) {
        const auto *button = m_program.window.findChild<QAbstractButton *>(name);
        if (button->isChecked() != on)
            faults += QString("%1 shows %2").arg(name).arg(button->isChecked());
    };
    checkButton("horizonAutoTool",
                m_program.corrections.isModuleEnabled(CorrectionIds::Horizon) &&
                    engine.getCEParameter(CeKeys::KeystoningHorizonAuto).AsBool());
    checkButton("cropAutoTool", m_program.corrections.isModuleEnabled(CorrectionIds::Crop) &&
                                    engine.getCEParameter(CeKeys::CropAuto).AsBool());
    return faults.join('\n');
}

class TestWalk : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void walk();
};

void TestWalk::initTestCase()
{
    using namespace JUV_NAMESPACE;
    CStorageLocation::initializeFromPreferencesFile();
}

namespace {

QString faultOf(const QStringList &steps)
{
    Walk walk;
    QString fault;
    for (int i = 0; i < steps.size() && fault.isEmpty(); ++i)
        fault = walk.go(WalkStep::fromString(steps[i]));
    return fault;
}

// Leaves out the steps that the fault doesn't need.
QStringList shortened(QStringList steps)
{
    for (qsizetype part = steps.size() / 2; part > 0; part /= 2) {
        for (qsizetype i = 0; i < steps.size();) {
            const QStringList fewer = steps.mid(0, i) + steps.mid(i + part);
            if (faultOf(fewer).isEmpty())
                i += part;
            else
                steps = fewer;
        }
    }
    return steps;
}

} // namespace

// By hand it can go on for longer, from another seed, or repeat the steps of a file:
//     export QTEST_FUNCTION_TIMEOUT=10000000 # longer than that
//     JUV_WALK_SECONDS=3600 JUV_WALK_SEED=7 tst_mainwindow TestWalk
//     JUV_WALK_STEPS=steps.txt tst_mainwindow TestWalk
void TestWalk::walk()
{
    constexpr int kLongest = 50;
    if (const QString path = qEnvironmentVariable("JUV_WALK_STEPS"); !path.isEmpty()) {
        const QStringList steps =
            shortened(QString::fromUtf8(TestPictures::read(path)).split('\n', Qt::SkipEmptyParts));
        const QString fault = faultOf(steps);
        QVERIFY2(fault.isEmpty(), qPrintable(steps.join('\n') + "\n" + fault));
        return;
    }
    const int seconds = qEnvironmentVariableIntValue("JUV_WALK_SECONDS");
    quint32 seed = qEnvironmentVariableIntValue("JUV_WALK_SEED");
    const QDeadlineTimer end(1000 * (seconds ? seconds : 10));
    QStringList faults;
    for (; !end.hasExpired(); ++seed) {
        QRandomGenerator random(seed);
        Walk walk;
        QString fault;
        QStringList steps;
        while (steps.size() < kLongest && fault.isEmpty() && !end.hasExpired()) {
            const WalkStep step = walk.choose(random);
            steps += step.toString();
            if (seconds)
                qInfo("%s", qPrintable(steps.last())); // to know them after a crash
            fault = walk.go(step);
        }
        if (fault.isEmpty())
            continue;
        faults += QString("Seed %1\n%2\n%3").arg(seed).arg(steps.join('\n'), fault);
        qWarning("%s", qPrintable(faults.last()));
    }
    QVERIFY2(faults.isEmpty(), qPrintable(faults.join("\n\n")));
}

TEST_CLASS(TestWalk)
#include "tst_walk.moc"
