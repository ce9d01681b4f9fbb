#pragma once

#include "utils/soap/updateservice.h"

#include <optional>

class QWidget;

/// Looks for newer versions of the program: once a day by itself, and whenever the user wants.
///
/// Where no service is set, it never asks.
class CCheckForUpdateManager : public QObject
{
    Q_OBJECT

public:
    explicit CCheckForUpdateManager(QWidget *window);

    /// Whether it asks by itself; nothing when there is no service.
    static std::optional<bool> isAutoCheck();

public slots:
    /// The daily check. The user is only notified when there is something new.
    void onCheckForUpdate();
    void onForceCheckForUpdate();
    /// An update may support it, so this doesn't wait for the daily check.
    void onNewCamera();
    void setAutoCheck(bool check);

signals:
    void checkForUpdateRequestCompleted(const SCheckForUpdateData &data);

private:
    void check(bool forUser);
    void onAnswer(const SCheckForUpdateData &data);
    void show(const SCheckForUpdateData &data);

    QWidget *m_window;
    JUV_NAMESPACE::UpdateService m_service;
    bool m_isChecking = false;
    bool m_forUser = false; // who waits for the result
};
