#include "loadinglabel.h"

#include <QLabel>

namespace {

constexpr int kPatienceMs = 500;
constexpr int kIntervalMs = 100;

} // namespace

LoadingLabel::LoadingLabel(QWidget *parent, std::function<double()> progress)
    : CPopupLabel(nullptr, parent), m_progress(std::move(progress))
{
    setObjectName("loadingLabel");
    textLabel()->setAlignment(Qt::AlignCenter);
    connect(&m_timer, &QTimer::timeout, this, &LoadingLabel::update);
}

void LoadingLabel::start()
{
    if (!m_timer.isActive())
        m_timer.start(kPatienceMs);
}

void LoadingLabel::stop()
{
    m_timer.stop();
    hide();
}

void LoadingLabel::update()
{
    m_timer.setInterval(kIntervalMs);
    textLabel()->setText(tr("Loading: %1 % (Esc cancels)").arg(int(100 * m_progress())));
    adjustWidthToText();
    updatePosition();
    show();
}
