#include "afmodulesmanager.h"

#include "utils/log.h"

using namespace JUV_NAMESPACE;

void CAFModulesManager::reset()
{
    writeLog('D', "CAFModulesManager::reset", "Reseting CafDb manager");
    m_image.reset();
    m_state.clear();
}
