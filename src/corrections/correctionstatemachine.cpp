#include "correctionstatemachine.h"

#include "utils/log.h"

#include <QDomDocument>
#include <QFile>

namespace {

const QString kCurrentCorrection = QStringLiteral("CurrentCorrection");
const QString kOther = QStringLiteral("Other"); // each module without rules of its own

// The element names of the document are free in their letter case.
QList<QDomElement> children(const QDomElement &parent, const QString &name)
{
    QList<QDomElement> found;
    for (QDomElement child = parent.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement()) {
        if (child.tagName().compare(name, Qt::CaseInsensitive) == 0)
            found.append(child);
    }
    return found;
}

QDomElement firstChild(const QDomElement &parent, const QString &name)
{
    return children(parent, name).value(0);
}

QMap<QString, bool> readModuleActivity(const QDomElement &parent)
{
    QMap<QString, bool> activity;
    for (const QDomElement &element : children(parent, "moduleActivity")) {
        const bool on = element.text().simplified().compare("true", Qt::CaseInsensitive) == 0;
        activity.insert(element.attribute("name"), on);
    }
    return activity;
}

QString readCurrentCorrection(const QDomElement &parent)
{
    const QString id = firstChild(parent, "currentCorrection").text().simplified();
    return id.compare("none", Qt::CaseInsensitive) == 0 ? CorrectionIds::None : id;
}

QString readModuleApply(const QDomElement &parent)
{
    const QDomElement element = firstChild(parent, "moduleApply");
    if (element.isNull())
        return {};
    const QString id = element.text().simplified();
    return id.isEmpty() ? kCurrentCorrection : id;
}

CCorrectionsAction readAction(const QDomElement &element)
{
    CCorrectionsAction action;
    for (const QDomElement &activity :
         children(firstChild(element, "userActivities"), "userActivity")) {
        const QString word = activity.text().simplified();
        const std::optional<UserAction> known = userActionFromString(word);
        if (CHECK("CCorrectionsAction::readAction", known, word))
            action.userActivities.append(*known);
    }

    const QDomElement conditions = firstChild(element, "conditions");
    action.conditions = {readModuleActivity(conditions), readCurrentCorrection(conditions)};
    const QDomElement changes = firstChild(element, "changes");
    action.changes = {readModuleActivity(changes), readCurrentCorrection(changes),
                      readModuleApply(changes)};
    return action;
}

CCorrectionsState renamed(CCorrectionsState state, const QString &module, const QString &name)
{
    if (state.moduleActivity.contains(module))
        state.moduleActivity.insert(name, state.moduleActivity.take(module));
    for (QString *id : {&state.currentCorrectionId, &state.moduleApply}) {
        if (*id == module)
            *id = name;
    }
    return state;
}

} // namespace

bool CCorrectionsAction::Conditions::areMetBy(const CCorrectionsState &state) const
{
    if (!currentCorrection.isEmpty() && currentCorrection != state.currentCorrectionId)
        return false;
    for (auto wanted = moduleActivity.cbegin(); wanted != moduleActivity.cend(); ++wanted) {
        const auto present = state.moduleActivity.constFind(wanted.key());
        if (!CHECK("CCorrectionsAction::checkCondition", present != state.moduleActivity.cend(),
                   wanted.key()))
            return false;
        if (*present != *wanted)
            return false;
    }
    return true;
}

CCorrectionsState CCorrectionsAction::applyTo(const CCorrectionsState &state) const
{
    CCorrectionsState next = state;
    next.moduleActivity.insert(changes.moduleActivity);
    if (!changes.currentCorrection.isEmpty())
        next.currentCorrectionId = changes.currentCorrection;
    if (changes.moduleApply == kCurrentCorrection)
        next.moduleApply = state.currentCorrectionId;
    else if (!changes.moduleApply.isEmpty())
        next.moduleApply = changes.moduleApply;
    return next;
}

CCorrectionStateMachine::CCorrectionStateMachine()
{
    QFile document(":/other/CorrectionsStateMachine.xml");
    if (CHECK("CCorrectionStateMachine::parseOfXmlDocument", document.open(QIODevice::ReadOnly)))
        read(document);
}

CCorrectionStateMachine::CCorrectionStateMachine(QIODevice &document)
{
    read(document);
}

void CCorrectionStateMachine::read(QIODevice &document)
{
    constexpr const char *kFunction = "CCorrectionStateMachine::parseOfXmlDocument";
    QDomDocument dom("CorrectionsStateMachine");
    QString error;
    if (!CHECK(kFunction, dom.setContent(&document, &error), error))
        return;
    const QDomElement modules = dom.documentElement();
    if (!CHECK(kFunction, modules.tagName() == "modules"))
        return;
    for (const QDomElement &module : children(modules, "module")) {
        QList<CCorrectionsAction> actions;
        for (const QDomElement &action : children(firstChild(module, "actions"), "action"))
            actions.append(readAction(action));
        m_actions.insert(module.attribute("name"), actions);
    }
}

CCorrectionsState CCorrectionStateMachine::updateCurrentState(const CCorrectionsState &state,
                                                              const QString &moduleId,
                                                              UserAction userActivity) const
{
    if (!m_actions.contains(moduleId))
        return renamed(nextState(renamed(state, moduleId, kOther), kOther, userActivity), kOther,
                       moduleId);
    CCorrectionsState next = nextState(state, moduleId, userActivity);
    if (!next.moduleActivity.contains(kOther))
        return next;
    const bool areOthersOn = next.moduleActivity.take(kOther);
    for (auto module = next.moduleActivity.begin(); module != next.moduleActivity.end(); ++module) {
        if (!m_actions.contains(module.key()))
            *module = areOthersOn;
    }
    return next;
}

CCorrectionsState CCorrectionStateMachine::nextState(const CCorrectionsState &state,
                                                     const QString &moduleId,
                                                     UserAction userActivity) const
{
    QList<CCorrectionsAction> conditional;
    QList<CCorrectionsAction> unconditional;
    for (const CCorrectionsAction &action : m_actions.value(moduleId)) {
        if (!action.userActivities.contains(userActivity))
            continue;
        if (action.conditions.isEmpty())
            unconditional.append(action);
        else if (action.conditions.areMetBy(state))
            conditional.append(action);
    }
    const QList<CCorrectionsAction> &matching = conditional.isEmpty() ? unconditional : conditional;
    if (!CHECK("CCorrectionStateMachine::updateCurrentState", matching.size() == 1,
               "Matched 2 conditions of actions or 2 actions without conditions or no matched "
               "actions"))
        return {};
    return matching.first().applyTo(state);
}
