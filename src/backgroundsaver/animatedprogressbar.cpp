#include "animatedprogressbar.h"

#include <QPainter>
#include <QStyleOptionProgressBar>

namespace {

constexpr int kStripe = 4; // width of one, and the radius of the corners
constexpr int kPeriod = 2 * kStripe;

// One pixel further to the left with each frame.
QBrush stripes(int frame)
{
    constexpr double kSoft = 0.05;
    const QColor light(0xa5c1d3);
    const QColor dark(0x8cabbf);
    QLinearGradient gradient(-frame, 0, kStripe - frame, kStripe);
    gradient.setSpread(QGradient::RepeatSpread);
    gradient.setStops(
        {{0, light}, {0.5 - kSoft, light}, {0.5 + kSoft, dark}, {1 - 2 * kSoft, dark}, {1, light}});
    return gradient;
}

} // namespace

AnimatedProgressBar::AnimatedProgressBar(QWidget *parent) : QProgressBar(parent)
{
    m_timer.setInterval(30);
    connect(&m_timer, &QTimer::timeout, this, [this] {
        m_frame = (m_frame + 1) % kPeriod;
        update();
    });
}

void AnimatedProgressBar::startAnimation()
{
    if (!m_timer.isActive())
        m_timer.start();
}

void AnimatedProgressBar::stopAnimation()
{
    m_timer.stop();
}

void AnimatedProgressBar::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    QStyleOptionProgressBar option;
    initStyleOption(&option);
    style()->drawControl(QStyle::CE_ProgressBarGroove, &option, &painter, this);

    QRectF filled = rect();
    if (maximum() > minimum())
        filled.setWidth(double(value() - minimum()) * width() / (maximum() - minimum()));
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(stripes(m_frame));
    painter.drawRoundedRect(filled, kStripe, kStripe);
}
