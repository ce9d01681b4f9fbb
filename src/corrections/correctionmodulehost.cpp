#include "correctionmodulehost.h"

#include "correctionids.h"
#include "editor/basegraphicsscene.h"
#include "editor/undocontroller.h"
#include "processing/iprocessengine.h"
#include "utils/log.h"
#include "utils/serialization.h"

#include <QGraphicsItemGroup>

#include <algorithm>

using JUV_NAMESPACE::writeLog;

namespace {

const QString kCurrentCorrectionKey = QStringLiteral("CCorrectionModuleHostCurrentCorrection");
const QString kStateBeforeToolKey = QStringLiteral("CCorrectionModuleHostStateBeforeTool");
constexpr qreal kModuleItemsZ = 1000;
constexpr qreal kCommonItemsZ = 1;

void logUserAction(const QString &message)
{
    writeLog('D', "logUserAction", message);
}

} // namespace

CCorrectionModuleHost::CCorrectionModuleHost(IProcessEngine *engine, QObject *parent)
    : ICorrectionModuleHost(parent), m_processEngine(engine)
{
}

CCorrectionModuleHost::~CCorrectionModuleHost()
{
    m_modules.clear(); // they may still use their items
    if (m_afterScene)
        qDeleteAll(m_moduleItems);
}

void CCorrectionModuleHost::setAfterScene(CBaseGraphicsScene *scene)
{
    CHECK("CCorrectionModuleHost::setAfterScene", !scene || !scene->isInitialScene());
    if (m_afterScene == scene)
        return;
    m_afterScene = scene;
    m_moduleItems.clear();
    m_commonItems = nullptr;
}

void CCorrectionModuleHost::addCorrectionModule(std::unique_ptr<CBaseCorrectionModule> module)
{
    if (!CHECK("CCorrectionModuleHost::addCorrectionModule", module))
        return;
    m_modules.push_back(std::move(module));
    m_modules.back()->setHost(this);
}

void CCorrectionModuleHost::makeAction(const QString &moduleId, UserAction action,
                                       const QString &argument)
{
    makeAutoAction(moduleId, action, argument);
    emit correctionOrModuleStateIsChanged();
}

void CCorrectionModuleHost::makeAutoAction(const QString &moduleId, UserAction action,
                                           const QString &argument)
{
    if (!m_processEngine || !m_processEngine->isPictureLoaded())
        return;
    logUserAction(QStringLiteral("Module: %1, action : %2, argument : %3")
                      .arg(moduleId, toString(action), argument));

    const CCorrectionsState next =
        m_stateMachine.updateCurrentState(presentState(), moduleId, action);
    // The present tool is applied before the next one takes its place.
    if (m_current && next.moduleApply == m_current->identifier())
        m_current->apply();
    setCurrentCorrection(next.currentCorrectionId == CorrectionIds::None
                             ? nullptr
                             : module(next.currentCorrectionId));

    const bool isSwitch =
        action == UserAction::ModuleActivate || action == UserAction::ModuleDeactivate;
    for (auto entry = next.moduleActivity.cbegin(); entry != next.moduleActivity.cend(); ++entry) {
        if (CBaseCorrectionModule *changed = module(entry.key()))
            changed->setModuleEnabled(entry.value(), isSwitch && entry.key() == moduleId);
    }
    dispatch(moduleId, action, argument, next.moduleApply == moduleId);
}

void CCorrectionModuleHost::dispatch(const QString &moduleId, UserAction action,
                                     const QString &argument, bool alreadyApplied)
{
    if (action == UserAction::ResetAll || action == UserAction::ResetAndCloseAllTools) {
        resetAllModules();
        return;
    }
    if (action == UserAction::CorrectionCancel) {
        cancelCurrentCorrection();
        return;
    }
    CBaseCorrectionModule *target = module(moduleId);
    if (!target)
        return;
    switch (action) {
    case UserAction::ModuleDeactivate:
        if (target == m_current)
            m_stateBeforeTool.reset();
        break;
    case UserAction::SpecificCorrectionActivated:
        target->activateCorrection(argument);
        break;
    case UserAction::CorrectionApplyed:
        if (!alreadyApplied)
            target->apply();
        break;
    case UserAction::ModuleReset:
        target->resetModule(false);
        break;
    case UserAction::CorrectionReset:
        target->resetCurrentCorrection();
        break;
    case UserAction::AdditionalControlTouched:
        target->touchAdditionalControl(argument);
        break;
    case UserAction::ModuleActivate: // done with the change of state
    case UserAction::CorrectionCancel:
    case UserAction::ResetAll:
    case UserAction::ResetAndCloseAllTools:
        break;
    }
}

void CCorrectionModuleHost::resetAllModules()
{
    m_stateBeforeTool.reset();
    for (const auto &module : m_modules)
        module->resetModule(true);
}

bool CCorrectionModuleHost::applyCurrentCorrection()
{
    if (!m_current)
        return false;
    makeAction(m_current->identifier(), UserAction::CorrectionApplyed, {});
    CUndoController::instance().createUndoCommand("Apply and close tool");
    return true;
}

bool CCorrectionModuleHost::isToolJustOpened() const
{
    const CUndoCommand *step = CUndoController::instance().lastStepIfCurrent();
    return step && readStates(step->initialState().value(identifier()))
                       .value(kCurrentCorrectionKey)
                       .toString()
                       .isEmpty();
}

bool CCorrectionModuleHost::cancelCurrentCorrection()
{
    if (!m_current || !m_stateBeforeTool)
        return false;
    if (isToolJustOpened()) {
        CUndoController::instance().removeLastStep();
        return true;
    }
    const QString id = m_current->identifier();
    {
        const CUndoController::CommandCreatingLock lock;
        const QByteArray state = *std::exchange(m_stateBeforeTool, {});
        if (!state.isEmpty())
            m_current->restoreState(state);
        makeAction(id, UserAction::CorrectionApplyed, {});
    }
    CUndoController::instance().createUndoCommand(QStringLiteral("Cancel of %1").arg(id));
    return true;
}

void CCorrectionModuleHost::resetForNewImage()
{
    deactivateAllSceneItems();
    setCurrentCorrection(nullptr);
    for (const auto &module : m_modules)
        module->resetForNewImage();
}

QList<CBaseCorrectionModule *> CCorrectionModuleHost::modules() const
{
    QList<CBaseCorrectionModule *> modules;
    for (const auto &module : m_modules)
        modules.append(module.get());
    return modules;
}

CBaseCorrectionModule *CCorrectionModuleHost::module(const QString &moduleId) const
{
    const auto found = std::find_if(m_modules.begin(), m_modules.end(), [&](const auto &module) {
        return module->identifier() == moduleId;
    });
    return CHECK("CCorrectionModuleHost::module", found != m_modules.end(),
                 "wrong correction module ID")
               ? found->get()
               : nullptr;
}

bool CCorrectionModuleHost::isModuleEnabled(const QString &moduleId) const
{
    const CBaseCorrectionModule *found = module(moduleId);
    return found && found->isModuleEnabled();
}

bool CCorrectionModuleHost::isAnyModuleEnabled() const
{
    return std::any_of(m_modules.begin(), m_modules.end(),
                       [](const auto &module) { return module->isModuleEnabled(); });
}

QString CCorrectionModuleHost::currentCorrectionID() const
{
    return m_current ? m_current->identifier() : CorrectionIds::None;
}

bool CCorrectionModuleHost::isCorrectionToolActive() const
{
    return m_current && m_current->isToolActive();
}

CCorrectionsState CCorrectionModuleHost::presentState() const
{
    CCorrectionsState state;
    for (const auto &module : m_modules)
        state.moduleActivity.insert(module->identifier(), module->isModuleEnabled());
    state.currentCorrectionId = currentCorrectionID();
    return state;
}

void CCorrectionModuleHost::setCurrentCorrection(CBaseCorrectionModule *module)
{
    if (module == m_current)
        return;
    m_current = module;
    m_stateBeforeTool.reset();
    if (m_current && m_current->isToolBasedCorrection())
        m_stateBeforeTool = m_current->serialize();
    logUserAction(QStringLiteral("\tCurrent Correction: %1").arg(currentCorrectionID()));
}

QGraphicsItemGroup *CCorrectionModuleHost::sceneItemGroup(const QString &moduleId)
{
    if (!CHECK("CCorrectionModuleHost::sceneItemGroup", m_afterScene && !moduleId.isEmpty()))
        return nullptr;
    QGraphicsItemGroup *&group = m_moduleItems[moduleId];
    if (!group) {
        group = new QGraphicsItemGroup;
        group->hide();
        group->setZValue(kModuleItemsZ);
        group->setHandlesChildEvents(false);
        m_afterScene->itemsGroup()->addToGroup(group);
    }
    return group;
}

void CCorrectionModuleHost::addSceneItem(QGraphicsItem *item)
{
    if (!CHECK("CCorrectionModuleHost::addSceneItem", m_afterScene))
        return;
    if (!m_commonItems) {
        m_commonItems = new QGraphicsItemGroup;
        m_commonItems->setZValue(kCommonItemsZ);
        m_afterScene->addItem(m_commonItems);
    }
    m_commonItems->addToGroup(item);
}

void CCorrectionModuleHost::deactivateAllSceneItems()
{
    if (!m_afterScene)
        return;
    for (QGraphicsItemGroup *group : std::as_const(m_moduleItems))
        group->hide();
}

QRectF CCorrectionModuleHost::afterSceneRect() const
{
    return m_afterScene ? m_afterScene->sceneRect() : QRectF();
}

QByteArray CCorrectionModuleHost::serialize() const
{
    QVariantMap states;
    for (const auto &module : m_modules)
        states.insert(module->identifier(), module->serialize());
    states.insert(kCurrentCorrectionKey, m_current ? m_current->identifier() : QString());
    if (m_stateBeforeTool)
        states.insert(kStateBeforeToolKey, *m_stateBeforeTool);
    return writeStates(states);
}

void CCorrectionModuleHost::deserialize(const QByteArray &state, bool reprocess, const QString &)
{
    const QVariantMap states = readStates(state);
    const CBaseCorrectionModule *before = m_current;
    if (const auto current = states.constFind(kCurrentCorrectionKey); current != states.cend()) {
        const QString id = current->toString();
        setCurrentCorrection(id.isEmpty() ? nullptr : module(id));
    }
    // Cancelling a tool that undo has reopened goes back to where the user had opened it.
    if (const auto opened = states.constFind(kStateBeforeToolKey); opened != states.cend())
        m_stateBeforeTool = opened->toByteArray();
    for (const auto &module : m_modules) {
        const auto found = states.constFind(module->identifier());
        if (found == states.cend())
            continue;
        module->deserialize(found->toByteArray(), reprocess, {});
        emit module->stateChanged();
    }
    if (m_current != before)
        emit correctionOrModuleStateIsChanged();
}
