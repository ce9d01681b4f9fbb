#pragma once

#include "saverlink/commands.h"

#include <QFileInfo>
#include <QMultiMap>
#include <QObject>
#include <QStringList>

/// The pictures that could not be saved, until the user has seen them.
class ErrorCollection : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    /// False for what the user asked for: a cancelled picture, and what follows from that.
    bool addError(ApplicationCommand::SaveErrorCode code, const QFileInfo &file);
    /// The file is saved anew: its next error counts again.
    void forgetCanceled(const QFileInfo &file) { m_canceled.removeAll(file.absoluteFilePath()); }
    void removeError(ApplicationCommand::SaveErrorCode code, const QFileInfo &file);
    void clear();

    bool isErrorExist() const { return !m_errors.isEmpty(); }
    qsizetype errorCount() const { return m_errors.size(); }
    /// Paths by rising codes; the newest of a code come first.
    const QMultiMap<int, QString> &errors() const { return m_errors; }

signals:
    void errorsChanged();

private:
    // Not as `QFileInfo`, for which all files that are gone are the same.
    QMultiMap<int, QString> m_errors;
    QStringList m_canceled;
};
