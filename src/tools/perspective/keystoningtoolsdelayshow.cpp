#include "keystoningtoolsdelayshow.h"

#include "processing/iprocessengine.h"

namespace {

constexpr int kUsualDelayMs = 200;
constexpr int kDelayAfterChangeMs = 2000;

} // namespace

CKeystoningToolsDelayShow::CKeystoningToolsDelayShow(const IProcessEngine &engine)
{
    connect(&m_timer, &QTimer::timeout, this, &CKeystoningToolsDelayShow::due);
    connect(&engine, &IProcessEngine::ceParamsChanged, this, [this] {
        if (m_timer.isActive())
            m_timer.start(kDelayAfterChangeMs);
    });
}

void CKeystoningToolsDelayShow::show()
{
    m_timer.start(kUsualDelayMs);
}
