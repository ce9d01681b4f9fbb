#pragma once

#include <QMap>
#include <QObject>
#include <QString>
#include <QUrl>

namespace JUV_NAMESPACE {
class QtSoapHttpTransport;
}

/// Whether a program of the suite has left a report of its crash.
bool crashDumpFilesExist();
/// Where reports are sent to, as the preferences file says; empty when it names no service.
QUrl crashReportService();
/// Sends what a crash of a helper program has left, which isn't worth a question to the user. It
/// does nothing when the user doesn't allow reports, or there is no service.
void sendCrashReportUnasked(QObject *parent, const QString &product);

/// All about a crash in one archive: the reports, the logs, and the user's comments.
class CZipCrashReport : public QObject
{
    Q_OBJECT

public:
    /// The archive will lie in the folder.
    CZipCrashReport(QObject *parent, const QString &product, const QString &email,
                    const QString &comments, const QString &crashFolder);

    const QString &zipPath() const { return m_zipPath; }
    /// Adds to the description, which has the program and the user's comments.
    void addDetail(const QString &name, const QString &value) { m_details[name] = value; }
    /// Deletes what it has packed from where the crash left it.
    bool createCrashReport();
    /// Ends in `resultOfSend`. An archive that was sent is deleted.
    void sendCrashReport();

signals:
    void resultOfSend(bool success);

private:
    bool writeDescription() const;
    void copyLogs() const;

    const QString m_product;
    const QString m_email;
    const QString m_comments;
    const QString m_zipPath;
    QMap<QString, QString> m_details;
    JUV_NAMESPACE::QtSoapHttpTransport *m_transport;
};
