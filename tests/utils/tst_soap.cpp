#include "support/testsuite.h"
#include "utils/soap/soaparray.h"
#include "utils/soap/soaphttptransport.h"

#include <QDomDocument>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTest>

using namespace JUV_NAMESPACE;

static QByteArray envelope(const QByteArray &body)
{
    return "<?xml version=\"1.0\"?><!-- hello --><s:Envelope xmlns:s=\"" +
           QByteArray(QtSoapNamespaces::kEnvelope) + "\">" + body + "</s:Envelope>";
}

static QByteArray http(const QByteArray &status, const QByteArray &content)
{
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + QByteArray::number(content.size()) +
           "\r\nConnection: close\r\n\r\n" + content;
}

class TestSoap : public QObject
{
    Q_OBJECT

private slots:
    void requestIsWritten();
    void valuesAreRead_data();
    void valuesAreRead();
    void arraysAreWrittenAndRead();
    void everyRequestEndsInOneAnswer_data();
    void everyRequestEndsInOneAnswer();
};

void TestSoap::requestIsWritten()
{
    QtSoapMessage request;
    QTest::ignoreMessage(QtWarningMsg,
                         "Attempted to add argument (urn:x:early) without first setting method");
    request.addMethodArgument("early", "urn:x", 1);
    request.setMethod({"check", "urn:x"});
    request.addMethodArgument("version", {}, "5 < 6");
    request.addMethodArgument("beta", {}, true);
    const QString text = request.toXmlString();
    QVERIFY2(text.startsWith("<SOAP-ENV:Envelope "), qPrintable(text));

    QDomDocument document;
    QVERIFY(document.setContent(text, true));
    const QDomElement root = document.documentElement();
    QCOMPARE(root.attributeNS(QtSoapNamespaces::kEnvelope, "encodingStyle"),
             QtSoapNamespaces::kEncoding);
    const QDomElement method = root.firstChildElement().firstChildElement();
    QCOMPARE(method.namespaceURI(), "urn:x");
    QCOMPARE(method.localName(), "check");
    const QDomElement version = method.firstChildElement();
    QCOMPARE(version.text(), "5 < 6");
    QCOMPARE(version.attributeNS(QtSoapNamespaces::kSchemaInstance, "type"), "xsd:string");
    const QDomElement beta = version.nextSiblingElement();
    QCOMPARE(beta.text(), "true");
    QCOMPARE(beta.attributeNS(QtSoapNamespaces::kSchemaInstance, "type"), "xsd:boolean");
}

void TestSoap::valuesAreRead_data()
{
    QTest::addColumn<QString>("xml");
    QTest::addColumn<QVariant>("value");

    QTest::newRow("text") << "<a>true</a>" << QVariant("true");
    QTest::newRow("boolean") << "<a type='xsd:boolean'> TRUE </a>" << QVariant(true);
    QTest::newRow("no boolean") << "<a type='boolean'>1</a>" << QVariant();
    QTest::newRow("number") << "<a type='int'>-7</a>" << QVariant(-7);
    QTest::newRow("empty number") << "<a type='int'></a>" << QVariant(0);
    QTest::newRow("no number") << "<a type='int'>+5</a>" << QVariant();
    QTest::newRow("member") << "<a><B>1</B><b>2</b></a>" << QVariant();
}

void TestSoap::valuesAreRead()
{
    QFETCH(QString, xml);
    QDomDocument document;
    QVERIFY(document.setContent(xml, true));
    const QtSmartPtr value = QtSoapTypeFactory::instance().soapType(document.documentElement());
    QTEST(value ? value->value() : QVariant(), "value");
    if (QTest::currentDataTag() == QByteArray("no number"))
        QCOMPARE(QtSoapTypeFactory::instance().errorString(), "Type error at element \"a\"");
    if (QTest::currentDataTag() == QByteArray("member")) {
        QCOMPARE((*value)["b"].toInt(), 1);
        QCOMPARE((*value)[1].toInt(), 2);
        QVERIFY(!(*value)[2].isValid());
    }
}

void TestSoap::arraysAreWrittenAndRead()
{
    const auto text = [](const char *value) {
        return std::make_shared<QtSoapSimpleType>(QtSoapQName{"x", {}}, value);
    };
    QtSoapArray table({"table", {}}, QtSoapType::String, {2, 3});
    QVERIFY(table.insert({1, 2}, text("last")));
    QCOMPARE(table[5].toString(), "last");
    QCOMPARE(table.at({1, 2}).toString(), "last");
    QTest::ignoreMessage(QtWarningMsg, "Attempted to insert item at position (2, 0) when range of "
                                       "QtSoapArray is (0..1, 0..2)");
    QVERIFY(!table.insert({2, 0}, text("outside")));
    QDomDocument document;
    document.appendChild(table.toDomElement(document));
    QVERIFY(document.toString().contains("SOAP-ENV:position=\"[1,2]\""));

    QVERIFY(document.setContent(QString("<array><i position='2147483647'>a</i><i>b</i></array>")));
    QtSoapArray read;
    QVERIFY(read.parse(document.documentElement()));
    QVERIFY(read.append(text("c")));
    QCOMPARE(read.count(), 3);
    QCOMPARE(read.items().rbegin()->second->toString(), "c");
}

void TestSoap::everyRequestEndsInOneAnswer_data()
{
    QTest::addColumn<QByteArray>("answer"); // none when empty
    QTest::addColumn<int>("code");          // -1 when it is no fault
    QTest::addColumn<QString>("text");

    const QByteArray good = envelope("<s:Body><r><version>5.2</version></r></s:Body>");
    const QByteArray fault = envelope("<s:Body><s:Fault><faultcode>s:Client.Login</faultcode>"
                                      "<faultstring>who?</faultstring></s:Fault></s:Body>");
    const QByteArray deep = QByteArray("<a>").repeated(100000);
    using Message = QtSoapMessage;
    QTest::newRow("good") << http("200 OK", good) << -1 << "";
    QTest::newRow("fault") << http("200 OK", fault) << int(Message::Client) << "who?";
    QTest::newRow("fault without code")
        << http("200 OK", envelope("<s:Body><s:Fault/></s:Body>")) << int(Message::Other) << "";
    QTest::newRow("server error") << http("500 Oh", fault) << int(Message::Client)
                                  << "Network transport error (401): ";
    QTest::newRow("not found, empty body")
        << http("404 No", envelope("<s:Body/>")) << int(Message::Client) << "";
    QTest::newRow("garbage") << http("200 OK", "hello") << int(Message::VersionMismatch)
                             << "XML parse error";
    QTest::newRow("nothing in it")
        << http("200 OK", "") << int(Message::VersionMismatch) << "XML parse error";
    QTest::newRow("no envelope") << http("200 OK", "<html/>") << int(Message::VersionMismatch)
                                 << "SOAP structure invalid";
    QTest::newRow("unreadable value")
        << http("200 OK", envelope("<s:Body><a type='int'>x</a></s:Body>")) << int(Message::Client)
        << "XML parse error";
    QTest::newRow("bottomless") << http("200 OK", deep) << int(Message::Client)
                                << "XML parse error";
    QTest::newRow("endless") << http("200 OK", QByteArray("<a/>").repeated(2'000'000))
                             << int(Message::Client) << "Network transport error (5): ";
    QTest::newRow("silence") << QByteArray() << int(Message::Client)
                             << "Network transport error (5): ";
}

void TestSoap::everyRequestEndsInOneAnswer()
{
    QFETCH(QByteArray, answer);
    QFETCH(int, code);
    QFETCH(QString, text);

    QTcpServer server;
    QVERIFY(server.listen(QHostAddress::LocalHost));
    connect(&server, &QTcpServer::newConnection, this, [&] {
        QTcpSocket *const socket = server.nextPendingConnection();
        connect(socket, &QTcpSocket::readyRead, this, [socket, answer] {
            if (!answer.isEmpty() && socket->readAll().contains("</SOAP-ENV:Envelope>"))
                socket->write(answer);
        });
    });

    QtSoapHttpTransport transport;
    transport.networkAccessManager()->setTransferTimeout(answer.isEmpty() ? 100 : 5000);
    transport.setHost("127.0.0.1", server.serverPort());
    QStringList signalsSeen;
    connect(&transport, qOverload<>(&QtSoapHttpTransport::responseReady), this,
            [&] { signalsSeen += "plain"; });
    connect(&transport, qOverload<const QtSoapMessage &>(&QtSoapHttpTransport::responseReady), this,
            [&] { signalsSeen += "with response"; });
    QtSoapMessage request;
    request.setMethod({"check", "urn:x"});
    transport.submitRequest(request, "/service");
    QTRY_VERIFY(!signalsSeen.isEmpty());
    QTest::qWait(10);
    QCOMPARE(signalsSeen, QStringList({"plain", "with response"}));

    const QtSoapMessage &response = transport.getResponse();
    QCOMPARE(response.isFault(), code >= 0);
    if (code >= 0) {
        QCOMPARE(int(response.faultCode()), code);
        QCOMPARE(response.faultString().toString().left(text.size()), text);
    } else {
        QCOMPARE(response.method()["version"].toString(), "5.2");
        QCOMPARE(response.returnValue().toString(), "5.2");
    }
}

TEST_CLASS(TestSoap)
#include "tst_soap.moc"
