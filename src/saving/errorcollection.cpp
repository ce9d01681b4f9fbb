#include "errorcollection.h"

#include "utils/log.h"

using namespace ApplicationCommand;

bool ErrorCollection::addError(SaveErrorCode code, const QFileInfo &file)
{
    CHECK("ErrorCollection::addError", code != NoError);
    if (code == Canceled)
        m_canceled.append(file);
    if (m_canceled.contains(file))
        return false;
    m_errors.insert(code, file);
    emit errorsChanged();
    return true;
}

void ErrorCollection::removeError(SaveErrorCode code, const QFileInfo &file)
{
    if (m_errors.remove(code, file) > 0)
        emit errorsChanged();
}

void ErrorCollection::clear()
{
    m_errors.clear();
    m_canceled.clear();
    emit errorsChanged();
}
