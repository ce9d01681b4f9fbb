#pragma once

#include "editor/undocommand.h"

#include <QTemporaryDir>

/// A calibration module deleted from disk. Create it before the file is deleted: it keeps a backup.
class CCafDeleteUndoCommand : public CUndoCommand
{
public:
    CCafDeleteUndoCommand(const QString &text, const QString &moduleName);
    int id() const override { return 5; }
    void undo() override;
    void redo() override;
    bool mergeWith(const QUndoCommand *other) override;
    bool hasOtherEffects() const override { return !m_modulePath.isEmpty(); }

private:
    QString m_moduleName;
    QString m_modulePath; // empty when there is nothing to bring back
    QTemporaryDir m_backupFolder;
    QString m_backupPath;
};
