#pragma once

#include <QEventLoop>
#include <QObject>

namespace JUV_NAMESPACE {

/// Waits for a signal, also when that comes before the wait begins:
///     COperationCompletionWaiter waiter(&job, SIGNAL(done()));
///     job.start();
///     waiter.startWaiting();
class COperationCompletionWaiter : public QObject
{
    Q_OBJECT

public:
    COperationCompletionWaiter(const QObject *sender, const char *signal,
                               QObject *parent = nullptr);

    /// Processes all events until the signal has fired.
    void startWaiting();

protected:
    explicit COperationCompletionWaiter(QObject *parent);
    void watch(const QObject *sender, const char *signal, const char *slot);
    bool isOperationCompleted() const { return m_completed; }

protected slots:
    void onOperationCompleted();

private:
    bool m_completed = false;
    QEventLoop m_loop;
};

/// Keeps the bool that the signal carries.
class COperationCompletionWaiterWithResult : public COperationCompletionWaiter
{
    Q_OBJECT

public:
    COperationCompletionWaiterWithResult(const QObject *sender, const char *signal,
                                         QObject *parent = nullptr);

    bool isOperationSuccess() const;

private slots:
    void onOperationCompleted(bool success);

private:
    bool m_success = false;
};

} // namespace JUV_NAMESPACE
