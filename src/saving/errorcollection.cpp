#include "errorcollection.h"

#include "utils/log.h"

using namespace ApplicationCommand;

bool ErrorCollection::addError(SaveErrorCode code, const QFileInfo &file)
{
    CHECK("ErrorCollection::addError", code != NoError);
    const QString path = file.absoluteFilePath();
    if (code == Canceled)
        m_canceled.append(path);
    if (m_canceled.contains(path))
        return false;
    m_errors.insert(code, path);
    emit errorsChanged();
    return true;
}

void ErrorCollection::removeError(SaveErrorCode code, const QFileInfo &file)
{
    if (m_errors.remove(code, file.absoluteFilePath()) > 0)
        emit errorsChanged();
}

void ErrorCollection::clear()
{
    m_errors.clear();
    m_canceled.clear();
    emit errorsChanged();
}
