#pragma once

#include "basecorrectionmodule.h"
#include "correctionmodulehostinterface.h"
#include "correctionstatemachine.h"

#include <QHash>
#include <QPointer>

#include <memory>
#include <optional>
#include <vector>

class CBaseGraphicsScene;

/// Owns the correction modules and turns each action of the user into their new states.
class CCorrectionModuleHost : public ICorrectionModuleHost, public ISerializableInterface
{
    Q_OBJECT
    Q_INTERFACES(ISerializableInterface)

public:
    CCorrectionModuleHost(IProcessEngine *engine, QObject *parent);
    ~CCorrectionModuleHost() override;

    /// The scene of the corrected picture. It may go before the host does.
    void setAfterScene(CBaseGraphicsScene *scene);
    void addCorrectionModule(std::unique_ptr<CBaseCorrectionModule> module);

    IProcessEngine *processEngine() const override { return m_processEngine; }

    void makeAction(const QString &moduleId, UserAction action, const QString &argument) override;
    void makeAutoAction(const QString &moduleId, UserAction action,
                        const QString &argument) override;
    bool applyCurrentCorrection() override;
    bool cancelCurrentCorrection() override;
    void resetForNewImage() override;

    QList<CBaseCorrectionModule *> modules() const override;
    CBaseCorrectionModule *module(const QString &moduleId) const override;
    bool isModuleEnabled(const QString &moduleId) const override;
    bool isAnyModuleEnabled() const override;
    CBaseCorrectionModule *currentCorrection() const override { return m_current; }
    QString currentCorrectionID() const override;
    bool isCorrectionToolActive() const override;

    QGraphicsItemGroup *sceneItemGroup(const QString &moduleId) override;
    void addSceneItem(QGraphicsItem *item) override;
    void deactivateAllSceneItems() override;
    QRectF afterSceneRect() const override;

    QByteArray serialize() const override;
    void deserialize(const QByteArray &state, bool reprocess, const QString &actionText) override;
    QString identifier() const override { return QStringLiteral("CorrectionModuleHost"); }

private:
    CCorrectionsState presentState() const;
    /// Remembers the state that cancelling its tool goes back to.
    void setCurrentCorrection(CBaseCorrectionModule *module);
    /// Whether the last step opened the tool, and nothing has been done since.
    bool isToolJustOpened() const;
    void dispatch(const QString &moduleId, UserAction action, const QString &argument,
                  bool alreadyApplied);
    void resetAllModules();

    IProcessEngine *m_processEngine;
    std::vector<std::unique_ptr<CBaseCorrectionModule>> m_modules;
    CBaseCorrectionModule *m_current = nullptr;
    std::optional<QByteArray> m_stateBeforeTool;
    CCorrectionStateMachine m_stateMachine;

    QPointer<CBaseGraphicsScene> m_afterScene;
    QGraphicsItemGroup *m_commonItems = nullptr; // belong to the scene
    QHash<QString, QGraphicsItemGroup *> m_moduleItems;
};
