#pragma once

#include "saverlink/commands.h"

#include <QFileInfo>
#include <QList>
#include <QMultiMap>
#include <QObject>

/// The pictures that could not be saved, until the user has seen them.
class ErrorCollection : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    /// False for what the user asked for: a cancelled picture, and what follows from that.
    bool addError(ApplicationCommand::SaveErrorCode code, const QFileInfo &file);
    /// The file is saved anew: its next error counts again.
    void forgetCanceled(const QFileInfo &file) { m_canceled.removeAll(file); }
    void removeError(ApplicationCommand::SaveErrorCode code, const QFileInfo &file);
    void clear();

    bool isErrorExist() const { return !m_errors.isEmpty(); }
    qsizetype errorCount() const { return m_errors.size(); }
    /// By rising codes; the newest of a code come first.
    const QMultiMap<int, QFileInfo> &errors() const { return m_errors; }

signals:
    void errorsChanged();

private:
    QMultiMap<int, QFileInfo> m_errors;
    QList<QFileInfo> m_canceled;
};
