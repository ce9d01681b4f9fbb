#include "soapmessage.h"

#include <QDomDocument>
#include <QXmlStreamReader>

namespace JUV_NAMESPACE {

namespace {

constexpr int kDeepestNesting = 256;
constexpr const char *kFaultCodes[] = {"VersionMismatch", "MustUnderstand", "Client", "Server"};

QtSoapQName enveloped(const char *name)
{
    return {name, QtSoapNamespaces::kEnvelope};
}

// Documents are read by recursion: one that nests without end would exhaust the stack.
bool isTooDeep(const QByteArray &xml)
{
    QXmlStreamReader reader(xml);
    int depth = 0;
    while (!reader.atEnd()) {
        const auto token = reader.readNext();
        if (token == QXmlStreamReader::StartElement && ++depth > kDeepestNesting)
            return true;
        if (token == QXmlStreamReader::EndElement)
            --depth;
    }
    return false;
}

} // namespace

QtSoapMessage::QtSoapMessage() : m_envelope(enveloped("Envelope")) {}

QtSoapStruct &QtSoapMessage::body()
{
    return m_envelope.subStruct(enveloped("Body"));
}

void QtSoapMessage::setMethod(const QtSoapQName &method)
{
    addBodyItem(std::make_shared<QtSoapStruct>(method));
}

void QtSoapMessage::addMethodArgument(const QtSmartPtr &argument)
{
    if (QtSoapStruct *method = body().firstStruct())
        method->insert(argument);
    else
        qWarning("Attempted to add argument (%s:%s) without first setting method",
                 qPrintable(argument->name().uri), qPrintable(argument->name().name));
}

void QtSoapMessage::addMethodArgument(const QString &name, const QString &uri,
                                      const QVariant &value)
{
    addMethodArgument(std::make_shared<QtSoapSimpleType>(QtSoapQName{name, uri}, value));
}

void QtSoapMessage::addBodyItem(const QtSmartPtr &item)
{
    body().insert(item);
}

void QtSoapMessage::addHeaderItem(const QtSmartPtr &item)
{
    m_envelope.subStruct(enveloped("Header")).insert(item);
}

const QtSoapType &QtSoapMessage::method() const
{
    return m_envelope[enveloped("Body")][0];
}

const QtSoapType &QtSoapMessage::returnValue() const
{
    return method()[0];
}

QtSoapStruct &QtSoapMessage::fault()
{
    return body().subStruct(enveloped("Fault"));
}

const QtSoapType &QtSoapMessage::receivedFault() const
{
    return m_envelope[enveloped("Body")]["Fault"];
}

bool QtSoapMessage::isFault() const
{
    return receivedFault().isValid();
}

QtSoapMessage::FaultCode QtSoapMessage::faultCode() const
{
    // "SOAP-ENV:Client.Authentication" is a kind of "Client".
    const QString text = receivedFault()["Faultcode"].toString().section('.', 0, 0);
    for (int code = 0; code < Other; ++code) {
        if (localPart(text).compare(QLatin1String(kFaultCodes[code]), Qt::CaseInsensitive) == 0)
            return FaultCode(code);
    }
    return Other;
}

const QtSoapType &QtSoapMessage::faultString() const
{
    return receivedFault()["Faultstring"];
}

const QtSoapType &QtSoapMessage::faultDetail() const
{
    return receivedFault()["Detail"];
}

void QtSoapMessage::setFaultCode(FaultCode code)
{
    const QString text = code < Other ? QString("SOAP-ENV:") + kFaultCodes[code] : "Other";
    fault().insert(std::make_shared<QtSoapSimpleType>(QtSoapQName{"Faultcode", {}}, text));
}

void QtSoapMessage::setFaultString(const QString &text)
{
    fault().insert(std::make_shared<QtSoapSimpleType>(QtSoapQName{"Faultstring", {}}, text));
}

void QtSoapMessage::addFaultDetail(const QtSmartPtr &detail)
{
    fault().subStruct(enveloped("Faultdetail")).insert(detail);
}

QString QtSoapMessage::toXmlString(int indentation) const
{
    const QtSoapNamespaces &spaces = QtSoapNamespaces::instance();
    QDomDocument document;
    QDomElement envelope = m_envelope.toDomElement(document);
    envelope.setAttribute(spaces.qualified(QtSoapNamespaces::kEnvelope, "encodingStyle"),
                          QtSoapNamespaces::kEncoding);
    envelope.setAttribute("xmlns:" + spaces.prefixFor(QtSoapNamespaces::kSchema),
                          QtSoapNamespaces::kSchema);
    document.appendChild(envelope);
    return document.toString(indentation);
}

bool QtSoapMessage::refuse(FaultCode code, const QString &text, const QString &detailName,
                           const QString &detail)
{
    clear();
    setFaultCode(code);
    setFaultString(text);
    addFaultDetail(std::make_shared<QtSoapSimpleType>(QtSoapQName{detailName, {}}, detail));
    return false;
}

bool QtSoapMessage::setContent(const QByteArray &xml)
{
    if (isTooDeep(xml))
        return refuse(Client, "XML parse error", "ParseError", "elements are nested too deeply");

    QDomDocument document;
    QString error;
    int line = 0;
    int column = 0;
    if (!document.setContent(xml, true, &error, &line, &column))
        return refuse(VersionMismatch, "XML parse error", "ParseError",
                      QString("%1 at line %2, column %3").arg(error).arg(line).arg(column));
    if (!isValidSoapMessage(document))
        return false;
    if (!m_envelope.parse(document.documentElement()))
        return refuse(Client, "XML parse error", "ParseError", m_envelope.errorString());
    return true;
}

bool QtSoapMessage::isValidSoapMessage(const QDomDocument &document)
{
    const auto isNamed = [](const QDomElement &element, const char *name) {
        return localPart(element.tagName()).compare(QLatin1String(name), Qt::CaseInsensitive) == 0;
    };
    const auto refuseStructure = [this](const QString &detail) {
        return refuse(VersionMismatch, "SOAP structure invalid", "extra", detail);
    };
    const QDomElement root = document.documentElement();
    if (!isNamed(root, "Envelope"))
        return refuseStructure(QString("root element \"%1\"/\"%2\" is not envelope")
                                   .arg(root.localName(), root.tagName()));
    QDomElement body = root.firstChildElement();
    if (isNamed(body, "Header"))
        body = body.nextSiblingElement();
    if (!isNamed(body, "Body"))
        return refuseStructure("mandatory body element missing");
    if (root.namespaceURI() != QtSoapNamespaces::kEnvelope)
        return refuseStructure("Unsupported namespace for envelope element");
    return true;
}

} // namespace JUV_NAMESPACE
