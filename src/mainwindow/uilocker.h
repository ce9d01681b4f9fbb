#pragma once

#include "utils/singleshottimer.h"

#include <QObject>

/// Signals when the user has to wait, because a picture opens or takes long to render.
///
/// `block` and `unblock` are delayed by default, so that short waits don't disable the window.
class CMainWindowUiLocker : public QObject
{
    Q_OBJECT

public:
    explicit CMainWindowUiLocker(QObject *parent);

    /// Whether the window is to be disabled now.
    bool isBlocking() const { return m_isBlocking; }

public slots:
    /// Each call needs an `unblock` of its own.
    void block(bool bWithDelay = true);
    void unblock(bool bWithDelay = true);

signals:
    void blockingChanged(bool isBlocking);

private:
    void onTimeout();
    void updateBlockingState();

    int m_count = 0;
    bool m_isBlocking = false;
    SingleshotTimer m_timer;
};
