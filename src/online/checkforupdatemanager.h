#pragma once

#include <QDateTime>
#include <QObject>
#include <QUrl>

#include <optional>

class QWidget;

namespace JUV_NAMESPACE {
class QtSoapHttpTransport;
}

/// The answer of the update service.
struct SCheckForUpdateData
{
    QString newestVersion; ///< empty when there was no answer
    QUrl page;             ///< that tells about it

    bool isNewerThan(const QString &version) const;
};

/// Asks for newer versions of the program: once a day by itself, and whenever the user wants.
///
/// Where no service is set, it never asks.
class CCheckForUpdateManager : public QObject
{
    Q_OBJECT

public:
    explicit CCheckForUpdateManager(QWidget *window);

    /// Whether it asks by itself; nothing when there is no service.
    static std::optional<bool> isAutoCheck();
    /// Whether a day has passed since it asked last.
    static bool isDue(const QDateTime &now = QDateTime::currentDateTime());

public slots:
    /// The daily question. The user only hears of it when there is something new.
    void onCheckForUpdate();
    void onForceCheckForUpdate();
    /// An update may know it; this doesn't wait for tomorrow.
    void onNewCamera();
    void setAutoCheck(bool check);

signals:
    void checkForUpdateRequestCompleted(const SCheckForUpdateData &data);

private:
    void ask(bool forUser);
    void onAnswer();
    void show(const SCheckForUpdateData &data);

    QWidget *m_window;
    JUV_NAMESPACE::QtSoapHttpTransport *m_transport;
    bool m_forUser = false;
};
