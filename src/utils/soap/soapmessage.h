#pragma once

#include "soaptype.h"

class QDomDocument;

namespace JUV_NAMESPACE {

/// A SOAP 1.1 message: a method call with its arguments, or the answer to one.
class QtSoapMessage
{
public:
    enum FaultCode { VersionMismatch, MustUnderstand, Client, Server, Other };

    QtSoapMessage();
    void clear() { m_envelope.clear(); }

    /// The method goes first, then its arguments in their order.
    void setMethod(const QtSoapQName &method);
    void addMethodArgument(const QtSmartPtr &argument);
    void addMethodArgument(const QString &name, const QString &uri, const QVariant &value);
    void addBodyItem(const QtSmartPtr &item);
    void addHeaderItem(const QtSmartPtr &item);

    /// The method, or in an answer what it returned; invalid when there is none.
    const QtSoapType &method() const;
    const QtSoapType &returnValue() const;

    bool isFault() const;
    FaultCode faultCode() const;
    const QtSoapType &faultString() const;
    const QtSoapType &faultDetail() const;
    void setFaultCode(FaultCode code);
    void setFaultString(const QString &text);
    void addFaultDetail(const QtSmartPtr &detail);

    QString toXmlString(int indentation = 0) const;
    /// False when the data is no message; the message then is a fault that says why.
    bool setContent(const QByteArray &xml);

private:
    QtSoapStruct &body();
    QtSoapStruct &fault();
    const QtSoapType &receivedFault() const;
    bool refuse(FaultCode code, const QString &text, const QString &detailName,
                const QString &detail);
    bool isValidSoapMessage(const QDomDocument &document);

    QtSoapStruct m_envelope;
};

} // namespace JUV_NAMESPACE
