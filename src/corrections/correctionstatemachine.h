#pragma once

#include "correctionids.h"
#include "useraction.h"

#include <QHash>
#include <QList>
#include <QMap>
#include <QString>

class QIODevice;

/// Which correction modules are on, which one the user works with, and which one must be applied.
struct CCorrectionsState
{
    QMap<QString, bool> moduleActivity;
    QString currentCorrectionId = CorrectionIds::None;
    QString moduleApply = CorrectionIds::None;

    bool operator==(const CCorrectionsState &) const = default;
};

/// What follows when the user does something with a module, given what is on at the time.
struct CCorrectionsAction
{
    struct Conditions
    {
        QMap<QString, bool> moduleActivity;
        QString currentCorrection; // empty: any

        bool isEmpty() const { return moduleActivity.isEmpty() && currentCorrection.isEmpty(); }
        bool areMetBy(const CCorrectionsState &state) const;
    };
    struct Changes
    {
        QMap<QString, bool> moduleActivity;
        QString currentCorrection; // empty: stays
        QString moduleApply;       // empty: stays; "CurrentCorrection": the one before the change
    };

    CCorrectionsState applyTo(const CCorrectionsState &state) const;

    QList<UserAction> userActivities;
    Conditions conditions;
    Changes changes;
};

/// Decides how the correction modules make way for each other.
///
/// The rules stand in a document of the program's resources, so that they can be read in one place.
class CCorrectionStateMachine
{
public:
    CCorrectionStateMachine();
    explicit CCorrectionStateMachine(QIODevice &document);

    /// One rule whose conditions are met goes before one without conditions. When that doesn't
    /// leave exactly one, no correction stays current.
    CCorrectionsState updateCurrentState(const CCorrectionsState &state, const QString &moduleId,
                                         UserAction userActivity) const;

private:
    void read(QIODevice &document);
    CCorrectionsState nextState(const CCorrectionsState &state, const QString &moduleId,
                                UserAction userActivity) const;

    QHash<QString, QList<CCorrectionsAction>> m_actions;
};
