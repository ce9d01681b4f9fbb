#include "remainingtimer.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr qint64 kSecond = 1000;
constexpr qint64 kMinute = 60 * kSecond;
constexpr qint64 kHour = 60 * kMinute;

qint64 rounded(qint64 msecs, qint64 unit)
{
    return (msecs + unit / 2) / unit;
}

} // namespace

CRemainingTimer::CRemainingTimer(double percent) : m_progress(std::clamp(percent, 0.0, 100.0))
{
    m_timer.start();
}

double CRemainingTimer::costOfPercent() const
{
    return m_progress > 0 ? double(m_timer.elapsed()) / m_progress : 0;
}

void CRemainingTimer::addSample(double cost)
{
    if (cost <= 0)
        return;
    const double weight = 2.0 / (m_samples + 2);
    m_cost = m_samples == 0 ? cost : (1 - weight) * m_cost + weight * cost;
    ++m_samples;
}

void CRemainingTimer::setProgress(double percent)
{
    percent = std::clamp(percent, 0.0, 100.0);
    if (percent < m_progress) {
        m_samples = 0;
        m_cost = 0;
        addSample(costOfPercent());
    }
    m_progress = percent;
}

qint64 CRemainingTimer::remainingTime()
{
    const double cost = costOfPercent();
    if (cost <= 0)
        return 0;
    addSample(cost);
    return std::llround((100 - m_progress) * m_cost);
}

QString CRemainingTimer::toText(qint64 msecs)
{
    if (msecs < 0)
        return {};
    if (const qint64 seconds = rounded(msecs, kSecond); seconds < 60)
        return seconds <= 1 ? tr("About 1 second remaining")
                            : tr("About %1 seconds remaining").arg(seconds);
    if (const qint64 minutes = rounded(msecs, kMinute); minutes < 60)
        return minutes <= 1 ? tr("About 1 minute remaining")
                            : tr("About %1 minutes remaining").arg(minutes);
    const qint64 hours = std::max(msecs / kHour, qint64(1));
    if (msecs >= kHour && msecs % kHour >= kHour / 2)
        return tr("Less than %1 hours remaining").arg(hours + 1);
    return hours == 1 ? tr("About 1 hour remaining") : tr("About %1 hours remaining").arg(hours);
}
