#include "walksteps.h"

#include "controls/colorswatch.h"
#include "corrections/outsidepanelwidget.h"
#include "editor/beforeafterview.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QDialog>
#include <QGraphicsItem>
#include <QMouseEvent>
#include <QSlider>
#include <QSpinBox>

#include <cmath>

namespace {

// ---- Controls

QList<QWidget *> controls(const Program &program)
{
    QList<QWidget *> found;
    for (QWidget *widget : program.window.findChildren<QWidget *>()) {
        const bool isControl = qobject_cast<QAbstractButton *>(widget) ||
                               qobject_cast<QComboBox *>(widget) ||
                               qobject_cast<QSlider *>(widget) || qobject_cast<QSpinBox *>(widget);
        // Folding is no step to undo, nor are colours.
        if (isControl && !qobject_cast<ColorSwatch *>(widget) &&
            widget->objectName() != "checkBoxExpanded" &&
            widget->objectName() != "toolButtonAdditionalOptions")
            found.append(widget);
    }
    return found;
}

QString nameOf(const QWidget *control)
{
    const QString own = control->objectName().isEmpty() || control->objectName().startsWith('_')
                            ? control->accessibleName()
                            : control->objectName();
    for (const QWidget *parent = control; parent; parent = parent->parentWidget()) {
        if (qobject_cast<const COutsidePanelWidget *>(parent))
            return parent->objectName() + '.' + own;
    }
    return own;
}

// Those of the corrections, and of the bars and panels that belong to an open tool
bool isCorrectionControl(const QWidget *widget)
{
    for (const QWidget *parent = widget; parent; parent = parent->parentWidget()) {
        if (parent->objectName() == "dockWidgetSettings" ||
            parent->objectName() == "correctionToolPane" || parent->inherits("FloatingWidget"))
            return true;
    }
    return false;
}

template <typename Control>
QList<QWidget *> usable(const Program &program)
{
    QList<QWidget *> found;
    for (QWidget *widget : controls(program)) {
        if (qobject_cast<Control *>(widget) && widget->isVisible() && widget->isEnabled() &&
            isCorrectionControl(widget))
            found.append(widget);
    }
    return found;
}

template <typename Control>
QStringList names(const Program &program)
{
    QStringList names;
    for (const QWidget *control : usable<Control>(program))
        names.append(nameOf(control));
    return names;
}

template <typename Control>
Control *find(const Program &program, const QString &name)
{
    for (QWidget *control : usable<Control>(program)) {
        if (nameOf(control) == name)
            return qobject_cast<Control *>(control);
    }
    return nullptr;
}

bool click(Program &program, const QString &name, quint32)
{
    auto *button = find<QAbstractButton>(program, name);
    if (button)
        QTest::mouseClick(button, Qt::LeftButton);
    return button;
}

bool slide(Program &program, const QString &name, quint32 number)
{
    auto *slider = find<QSlider>(program, name);
    if (slider)
        QTest::mouseClick(slider, Qt::LeftButton, {},
                          {int(number % slider->width()), slider->height() / 2});
    return slider;
}

bool choose(Program &program, const QString &name, quint32 number)
{
    auto *list = find<QComboBox>(program, name);
    if (list)
        QTest::keyClick(list, number % 2 ? Qt::Key_Down : Qt::Key_Up);
    return list;
}

bool count(Program &program, const QString &name, quint32 number)
{
    auto *box = find<QSpinBox>(program, name);
    if (box)
        QTest::keyClick(box, number % 2 ? Qt::Key_Up : Qt::Key_Down);
    return box;
}

// ---- Menus and keys

const QStringList kActions{
    "actionUndo",
    "actionRedo",
    "actionUndo",
    "actionRedo",
    "actionRotate_Left",
    "actionRotate_Right",
    "actionMirrorH",
    "actionMirrorV",
    "actionCrop",
    "actionView_Double",
    "actionGuideEdit",
    "actionGuideVisibility",
    "actionClear_Guides",
    "actionShowGridOverlay",
    "actionFitToZoom",
    "actionOneByOneZoom",
    "actionSwitchToNextFile",
};

QStringList actions(const Program &program)
{
    QStringList names;
    for (const QString &name : kActions) {
        if (program.action(name.toLatin1())->isEnabled())
            names.append(name);
    }
    return names;
}

bool trigger(Program &program, const QString &name, quint32)
{
    QAction *action = program.action(name.toLatin1());
    if (action->isEnabled())
        action->trigger();
    return action->isEnabled();
}

bool press(Program &program, const QString &name, quint32)
{
    QWidget *focused = program.window.focusWidget();
    QTest::keyClick(focused ? focused : &program.window,
                    Qt::Key(QKeySequence(name)[0].toCombined()));
    // Any other key tells at once that the first one isn't held.
    QTest::keyRelease(&program.window, Qt::Key_Shift);
    return true;
}

QStringList keys(const Program &)
{
    return {"Left", "Right", "Up", "Down", "Tab", "Return", "Escape", "Delete"};
}

// ---- The picture

QGraphicsView *pictureView(const Program &program)
{
    for (auto *view : program.window.findChildren<CBeforeAfterView *>()) {
        if (view->isVisible())
            return view;
    }
    return nullptr;
}

void moveMouse(QWidget &viewport, QPoint position)
{
    QMouseEvent move(QEvent::MouseMove, position, viewport.mapToGlobal(position), Qt::NoButton,
                     Qt::LeftButton, {});
    QCoreApplication::sendEvent(&viewport, &move);
}

// Takes hold of what a tool has on the picture, mostly.
QPoint grip(const QGraphicsView &view, quint32 number)
{
    QList<QPoint> grips{{int(number / 7 % view.width()), int(number / 11 % view.height())}};
    for (const QGraphicsItem *item : view.scene()->items()) {
        const QPoint centre =
            view.mapFromScene((item->sceneBoundingRect() & view.sceneRect()).center());
        if (item->isVisible() && item->acceptedMouseButtons() & Qt::LeftButton &&
            item->toGraphicsObject() && view.viewport()->rect().contains(centre))
            grips.append(centre);
    }
    return grips[number % grips.size()];
}

bool drag(Program &program, const QString &, quint32 number)
{
    const QGraphicsView *view = pictureView(program);
    if (!view)
        return false;
    QWidget &viewport = *view->viewport();
    const QPoint start = grip(*view, number);
    const double direction = number / 13 % 360;
    const double length = number % 5 == 0 ? 400 : 40; // sometimes far beyond the picture
    const QPoint way(int(length * std::cos(direction)), int(length * std::sin(direction)));
    QTest::mousePress(&viewport, Qt::LeftButton, {}, start);
    for (const double part : {0.3, 0.6, 1.0}) {
        moveMouse(viewport, start + (part * QPointF(way)).toPoint());
        QTest::qWait(5);
    }
    QTest::mouseRelease(&viewport, Qt::LeftButton, {}, start + way);
    return true;
}

QStringList picture(const Program &program)
{
    return pictureView(program) ? QStringList{"picture"} : QStringList();
}

// ---- All of it

struct Verb
{
    const char *name;
    int share; ///< of all steps
    QStringList (*targets)(const Program &);
    bool (*act)(Program &, const QString &target, quint32 number);
};

const Verb kVerbs[] = {
    {"click", 6, names<QAbstractButton>, click},
    {"slide", 3, names<QSlider>, slide},
    {"choose", 1, names<QComboBox>, choose},
    {"count", 1, names<QSpinBox>, count},
    {"drag", 5, picture, drag},
    {"trigger", 4, actions, trigger},
    {"press", 2, keys, press},
};

} // namespace

WalkStep chooseWalkStep(const Program &program, quint32 verb, quint32 target, quint32 number)
{
    QList<const Verb *> possible;
    for (const Verb &candidate : kVerbs) {
        if (!candidate.targets(program).isEmpty())
            possible.insert(possible.size(), candidate.share, &candidate);
    }
    const Verb &chosen = *possible[verb % possible.size()];
    const QStringList targets = chosen.targets(program);
    return {chosen.name, targets[target % targets.size()], number};
}

bool takeWalkStep(Program &program, const WalkStep &step)
{
    for (const Verb &verb : kVerbs) {
        if (verb.name == step.verb)
            return verb.act(program, step.target, step.number);
    }
    return false;
}

void answerDialog(quint32 number)
{
    auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
    if (!dialog)
        return;
    for (const char *name : {"discardButton", "okButton"}) {
        auto *button = dialog->findChild<QAbstractButton *>(name);
        if (button && number % 2 == 0) {
            button->click();
            return;
        }
    }
    dialog->reject();
}

QStringList shownByPanels(const Program &program)
{
    const auto *panels = program.window.findChild<QWidget *>("settingsWidget");
    QStringList shown;
    for (const QWidget *control : controls(program)) {
        if (!panels->isAncestorOf(control) || !control->isVisibleTo(panels))
            continue;
        QString value;
        if (const auto *button = qobject_cast<const QAbstractButton *>(control))
            value = button->isChecked() ? "on" : "off";
        else if (const auto *list = qobject_cast<const QComboBox *>(control))
            value = list->currentText();
        else if (const auto *slider = qobject_cast<const QSlider *>(control))
            value = QString::number(slider->value());
        else if (const auto *box = qobject_cast<const QSpinBox *>(control))
            value = box->text();
        shown += QString("%1: %2%3")
                     .arg(nameOf(control), value, control->isEnabled() ? "" : ", disabled");
    }
    return shown;
}
