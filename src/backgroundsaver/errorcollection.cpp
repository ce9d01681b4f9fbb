#include "errorcollection.h"

#include "utils/log.h"

using namespace ApplicationCommand;

bool ErrorCollection::addError(SaveErrorCode code, const PendingFile &file)
{
    CHECK("ErrorCollection::addError", code != NoError);
    if (code == Canceled)
        m_canceled.append(file.input());
    if (m_canceled.contains(file.input()))
        return false;
    remove(file);
    m_errors.insert(code, file);
    emit errorsChanged();
    return true;
}

void ErrorCollection::removeErrors(const PendingFile &saved)
{
    const auto isSaved = [&](const std::pair<const int &, PendingFile &> &error) {
        return error.first != FolderNotFound && error.second.hasSameResult(saved);
    };
    bool hasChanged = m_errors.removeIf(isSaved) > 0;
    for (PendingFile &file : m_errors) {
        if (file.output() != saved.output())
            continue;
        file.spareOutput();
        hasChanged = true;
    }
    if (hasChanged)
        emit errorsChanged();
}

void ErrorCollection::remove(const PendingFile &file)
{
    const auto isFile = [&](const std::pair<const int &, PendingFile &> &error) {
        return error.second.hasSameFiles(file);
    };
    if (m_errors.removeIf(isFile) > 0)
        emit errorsChanged();
}

void ErrorCollection::clear()
{
    m_errors.clear();
    m_canceled.clear();
    emit errorsChanged();
}
