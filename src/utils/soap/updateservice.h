#pragma once

#include "soaphttptransport.h"

#include <QDateTime>
#include <QVersionNumber>

/// The answer of the update service.
struct SCheckForUpdateData
{
    bool isReached = false;
    QVersionNumber newest; ///< null when the answer names no version
    QUrl page;             ///< about that version

    bool isNewerThan(const QVersionNumber &version) const { return newest > version; }
};

namespace JUV_NAMESPACE {

/// The maker's service that knows the newest versions, if the preferences file names one.
class UpdateService : public QObject
{
    Q_OBJECT

public:
    /// The question is also the group of settings that remembers when it was asked.
    explicit UpdateService(const QString &question, QObject *parent = nullptr);

    static bool isSet();
    /// Whether a day has passed since the question was asked last.
    bool isDue(const QDateTime &now = QDateTime::currentDateTime()) const;
    /// Every call ends in one signal `answered`.
    void ask(const QString &product, const QString &version);

signals:
    void answered(const SCheckForUpdateData &data);

private:
    void readAnswer(const QtSoapMessage &answer);

    const QString m_question;
    QtSoapHttpTransport m_transport;
};

} // namespace JUV_NAMESPACE
