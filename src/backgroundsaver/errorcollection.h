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

    /// False when the user has cancelled the picture: neither that nor its later errors count.
    bool addError(ApplicationCommand::SaveErrorCode code, const PendingFile &file);
    /// Call it when the file is saved again: its next error counts.
    void forgetCanceled(const PendingFile &file) { m_canceled.removeAll(file.input()); }
    /// The picture was saved, perhaps elsewhere. Failed saves with other corrections or in another
    /// format stay.
    void removeErrors(const PendingFile &saved);
    /// The failed copy of that picture in that place, whatever its corrections.
    void remove(const PendingFile &file);
    void clear();

    bool isErrorExist() const { return !m_errors.isEmpty(); }
    qsizetype errorCount() const { return m_errors.size(); }
    /// Sorted by code; for each code, the newest come first.
    const QMultiMap<int, PendingFile> &errors() const { return m_errors; }

signals:
    void errorsChanged();

private:
    QMultiMap<int, PendingFile> m_errors;
    QStringList m_canceled;
};
