#include "cafdeleteundocommand.h"

#include "calibration/modulefiles.h"
#include "kit/messagebox.h"
#include "utils/log.h"

#include <QCoreApplication>
#include <QFile>
#include <QSaveFile>

namespace {

// Whatever lies at the target stays whole until the copy is complete.
bool copyOver(const QString &source, const QString &target)
{
    QFile from(source);
    QSaveFile to(target);
    // On a full disk, Qt 6.4 would commit an empty file.
    return from.open(QIODevice::ReadOnly) && to.open(QIODevice::WriteOnly) &&
           to.write(from.readAll()) == from.size() && to.flush() && to.commit();
}

} // namespace

CCafDeleteUndoCommand::CCafDeleteUndoCommand(const QString &text, const QString &moduleName)
    : CUndoCommand(text),
      m_moduleName(moduleName),
      m_modulePath(ModuleFiles::path(moduleName)),
      m_backupPath(m_backupFolder.filePath("module.caf"))
{
    if (!m_modulePath.isEmpty() &&
        !CHECK("CCafDeleteUndoCommand::CCafDeleteUndoCommand",
               m_backupFolder.isValid() && QFile::copy(m_modulePath, m_backupPath)))
        m_modulePath.clear();
}

void CCafDeleteUndoCommand::redo()
{
    // The files of measured lenses stay: later steps and waiting copies need them.
    if (!m_modulePath.isEmpty() && !m_moduleName.startsWith(ModuleFiles::kMeasuredPrefix))
        QFile::remove(m_modulePath);
    CUndoCommand::redo();
}

void CCafDeleteUndoCommand::undo()
{
    if (!m_modulePath.isEmpty() &&
        !CHECK("CCafDeleteUndoCommand::undo", copyOver(m_backupPath, m_modulePath)))
        CMessageBox::warning(nullptr, QCoreApplication::translate(
                                          "CCafDeleteUndoCommand",
                                          "The deleted calibration module can't be restored."));
    CUndoCommand::undo();
}

bool CCafDeleteUndoCommand::mergeWith(const QUndoCommand *other)
{
    const auto *command = dynamic_cast<const CCafDeleteUndoCommand *>(other);
    if (!command || command->m_moduleName != m_moduleName)
        return false;
    takeFinalState(*command);
    return true;
}
