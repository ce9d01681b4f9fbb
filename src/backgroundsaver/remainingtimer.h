#pragma once

#include <QCoreApplication>
#include <QElapsedTimer>

/// Estimates the remaining time of some work from its speed so far, and puts it into words.
class CRemainingTimer
{
    Q_DECLARE_TR_FUNCTIONS(CRemainingTimer)

public:
    /// The time runs from now on.
    explicit CRemainingTimer(double percent);

    /// A smaller number than before means that work was added.
    void setProgress(double percent);
    double progress() const { return m_progress; }

    /// In milliseconds; 0 while nothing is known. Each call refines the estimate.
    qint64 remainingTime();

    /// "About 2 minutes remaining"; empty for a negative time.
    static QString toText(qint64 msecs);

private:
    double costOfPercent() const;
    void addSample(double cost);

    QElapsedTimer m_timer;
    double m_progress = 0;
    double m_cost = 0; // of one percent, in milliseconds; newer samples weigh more
    int m_samples = 0;
};
