#pragma once

#include "pendingfile.h"

#include <QMultiMap>
#include <QObject>
#include <QStringList>

/// The pictures that could not be saved, until they are, or the user gives them up.
class ErrorCollection : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    /// False for what the user asked for: a cancelled picture, and what follows from that.
    bool addError(ApplicationCommand::SaveErrorCode code, const PendingFile &file);
    /// The file is saved anew: its next error counts again.
    void forgetCanceled(const PendingFile &file) { m_canceled.removeAll(file.input()); }
    /// The picture was saved, perhaps elsewhere. Failed saves of other corrections stay.
    void removeErrors(const PendingFile &saved);
    void remove(const PendingFile &file);
    void clear();

    bool isErrorExist() const { return !m_errors.isEmpty(); }
    qsizetype errorCount() const { return m_errors.size(); }
    /// By rising codes; the newest of a code come first.
    const QMultiMap<int, PendingFile> &errors() const { return m_errors; }

signals:
    void errorsChanged();

private:
    QMultiMap<int, PendingFile> m_errors;
    QStringList m_canceled;
};
