#pragma once

#include "useraction.h"

#include <QList>
#include <QObject>
#include <QRectF>
#include <QString>

class CBaseCorrectionModule;
class IProcessEngine;
class QGraphicsItem;
class QGraphicsItemGroup;

/// Where correction modules live: it knows which are on and which one the user works with.
class ICorrectionModuleHost : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    virtual IProcessEngine *processEngine() const = 0;

    /// Reports what the user did. The modules change accordingly, then the signal is emitted.
    virtual void makeAction(const QString &moduleId, UserAction action,
                            const QString &argument) = 0;
    /// The same without the signal.
    virtual void makeAutoAction(const QString &moduleId, UserAction action,
                                const QString &argument) = 0;
    // Both close the open tool, with a step to undo that. False when none is open.
    virtual bool applyCurrentCorrection() = 0;
    /// Undoes what it did.
    virtual bool cancelCurrentCorrection() = 0;
    virtual void resetForNewImage() = 0;

    /// In the order in which the side panel shows them.
    virtual QList<CBaseCorrectionModule *> modules() const = 0;
    /// Null for an unknown identifier.
    virtual CBaseCorrectionModule *module(const QString &moduleId) const = 0;
    virtual bool isModuleEnabled(const QString &moduleId) const = 0;
    virtual bool isAnyModuleEnabled() const = 0;
    /// Null, and "Empty_Correction_ID", when the user works with none.
    virtual CBaseCorrectionModule *currentCorrection() const = 0;
    virtual QString currentCorrectionID() const = 0;
    virtual bool isCorrectionToolActive() const = 0;

    /// The module's own group in the scene of the corrected picture, hidden at first.
    virtual QGraphicsItemGroup *sceneItemGroup(const QString &moduleId) = 0;
    /// For items that belong to no single module.
    virtual void addSceneItem(QGraphicsItem *item) = 0;
    virtual void deactivateAllSceneItems() = 0;
    virtual QRectF afterSceneRect() const = 0;

signals:
    void correctionOrModuleStateIsChanged();
};
