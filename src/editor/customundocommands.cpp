#include "customundocommands.h"

#include "kit/messagebox.h"
#include "utils/log.h"
#include "utils/storagelocation.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>
#include <QSaveFile>

namespace {

constexpr int kSliderWindowMs = 500;
constexpr int kReshapeWindowMs = 1000;

QString calibrationModulePath(const QString &name)
{
    // The name becomes a part of a path, and must not lead out of the folder.
    const bool harmless =
        !name.isEmpty() && !name.contains('/') && !name.contains('\\') && !name.contains("..");
    if (!CHECK("CCafDeleteUndoCommand::CCafDeleteUndoCommand", harmless, name))
        return {};
    return JUV_NAMESPACE::CStorageLocation::getCafModulesPathCurrent() + '/' + name + ".caf";
}

// Whatever lies at the target stays whole until the copy is complete.
bool copyOver(const QString &source, const QString &target)
{
    QFile from(source);
    QSaveFile to(target);
    return from.open(QIODevice::ReadOnly) && to.open(QIODevice::WriteOnly) &&
           to.write(from.readAll()) == from.size() && to.commit();
}

} // namespace

CTimedCustomUndoCommnd::CTimedCustomUndoCommnd(const QString &text, const QString &parameter,
                                               int mergeWindowMs)
    : CUndoCommand(text), m_parameter(parameter), m_mergeWindowMs(mergeWindowMs)
{
    m_created.start();
}

bool CTimedCustomUndoCommnd::mergeWith(const QUndoCommand *other)
{
    const auto *command = dynamic_cast<const CTimedCustomUndoCommnd *>(other);
    if (!command || command->m_parameter != m_parameter ||
        m_created.msecsTo(command->m_created) >= m_mergeWindowMs)
        return false;
    takeFinalState(*command);
    return true;
}

CSliderCustomUndoCommnd::CSliderCustomUndoCommnd(const QString &text,
                                                 const CCEDualString &parameter)
    : CTimedCustomUndoCommnd(text, parameter.toString(), kSliderWindowMs)
{
}

CGraphicsItemPosChangedByKeyEventCustomUndoCommand::
    CGraphicsItemPosChangedByKeyEventCustomUndoCommand(const QString &text,
                                                       const QGraphicsItem *movedItem)
    : CUndoCommand(text), m_movedItem(movedItem)
{
}

bool CGraphicsItemPosChangedByKeyEventCustomUndoCommand::mergeWith(const QUndoCommand *other)
{
    const auto *command =
        dynamic_cast<const CGraphicsItemPosChangedByKeyEventCustomUndoCommand *>(other);
    if (!command || command->m_movedItem != m_movedItem)
        return false;
    takeFinalState(*command);
    return true;
}

CCafDeleteUndoCommand::CCafDeleteUndoCommand(const QString &text, const QString &moduleName)
    : CUndoCommand(text),
      m_moduleName(moduleName),
      m_modulePath(calibrationModulePath(moduleName)),
      m_backupPath(m_backupFolder.filePath("module.caf"))
{
    if (!m_modulePath.isEmpty() &&
        !CHECK("CCafDeleteUndoCommand::CCafDeleteUndoCommand",
               m_backupFolder.isValid() && QFile::copy(m_modulePath, m_backupPath)))
        m_modulePath.clear();
}

void CCafDeleteUndoCommand::redo()
{
    if (!m_modulePath.isEmpty())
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

ReshapeMoveUndoCommand::ReshapeMoveUndoCommand(const QString &text, int moveKind, bool mergeable)
    : CUndoCommand(text), m_moveKind(moveKind), m_mergeable(mergeable)
{
}

bool ReshapeMoveUndoCommand::mergeWith(const QUndoCommand *other)
{
    const auto *command = dynamic_cast<const ReshapeMoveUndoCommand *>(other);
    if (!command || command->m_moveKind != m_moveKind || !command->m_mergeable)
        return false;
    takeFinalState(*command);
    return true;
}

ReshapeSliderUndoCommand::ReshapeSliderUndoCommand(const QString &text, int editMode)
    : CTimedCustomUndoCommnd(text, QStringLiteral("WarpGrid::propagation+%1").arg(editMode),
                             kReshapeWindowMs)
{
}
