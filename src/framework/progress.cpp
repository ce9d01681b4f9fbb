#include "progress.h"

#include <algorithm>

namespace Juv {

Progress::Progress(const Testable *cancellationTest) : m_cancellationTest(cancellationTest) {}

void Progress::Cancel()
{
    State expected = State::Cancellable;
    m_state.compare_exchange_strong(expected, State::Cancelled);
}

const Testable *Progress::GetCancellationTest() const
{
    return m_cancellationTest;
}

bool Progress::TestCancel() const
{
    return m_state == State::Cancelled || (m_cancellationTest && m_cancellationTest->Test());
}

bool Progress::ForbidCancel()
{
    State expected = State::Cancellable;
    return !TestCancel() && m_state.compare_exchange_strong(expected, State::Final);
}

void Progress::AddCurrentProgress(double increment)
{
    m_value += increment;
}

void Progress::SetCurrentStep(const std::string &) {}

void Progress::EndCurrentStep(const std::string &) {}

double Progress::ProgressValue() const
{
    return std::clamp(m_value.load(), 0.0, 1.0);
}

} // namespace Juv
