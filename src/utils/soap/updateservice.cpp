#include "updateservice.h"

#include "utils/settings.h"

namespace JUV_NAMESPACE {

namespace {

QUrl address()
{
    return QUrl(CSettings::getStringFromPreferencesFile("CheckForUpdate/Url", {}));
}

// Null unless the text is a version and nothing else.
QVersionNumber versionOf(const QString &text)
{
    const QString trimmed = text.trimmed();
    qsizetype end = 0;
    const QVersionNumber version = QVersionNumber::fromString(trimmed, &end);
    return end == trimmed.size() ? version : QVersionNumber();
}

} // namespace

UpdateService::UpdateService(const QString &question, QObject *parent)
    : QObject(parent), m_question(question)
{
    connect(&m_transport, qOverload<const QtSoapMessage &>(&QtSoapHttpTransport::responseReady),
            this, &UpdateService::readAnswer);
}

bool UpdateService::isSet()
{
    return !address().isEmpty();
}

bool UpdateService::isDue(const QDateTime &now) const
{
    const QDateTime last =
        QDateTime::fromString(CSettings().value(m_question + "/lastCheck").toString(), Qt::ISODate);
    return !last.isValid() || last > now || last.addDays(1) <= now;
}

void UpdateService::ask(const QString &product, const QString &version)
{
    CSettings().setValue(m_question + "/lastCheck",
                         QDateTime::currentDateTime().toString(Qt::ISODate));
    QtSoapMessage request;
    request.setMethod({m_question, "urn:updates"});
    request.addMethodArgument("product", {}, product);
    request.addMethodArgument("version", {}, version);
    request.addMethodArgument("platform", {}, "linux");
    m_transport.setAction(m_question);
    m_transport.submitRequest(request, address());
}

void UpdateService::readAnswer(const QtSoapMessage &answer)
{
    SCheckForUpdateData data;
    if (!answer.isFault())
        data = {true, versionOf(answer.method()["version"].toString()),
                QUrl(answer.method()["url"].toString())};
    emit answered(data);
}

} // namespace JUV_NAMESPACE
