#include "zipcrashreport.h"

#include "utils/applicationstate.h"
#include "utils/compress.h"
#include "utils/log.h"
#include "utils/productname.h"
#include "utils/settings.h"
#include "utils/soap/soaphttptransport.h"
#include "utils/storagelocation.h"

#include <QDateTime>
#include <QDir>
#include <QXmlStreamWriter>

using namespace JUV_NAMESPACE;

bool crashDumpFilesExist()
{
    return !QDir(CStorageLocation::crashTempFilesPath())
                .entryList({"*.dmp"}, QDir::Files)
                .isEmpty();
}

QUrl crashReportService()
{
    return QUrl(CSettings::getStringFromPreferencesFile("CrashReport/Url", {}));
}

void sendCrashReportUnasked(QObject *parent, const QString &product)
{
    if (!hasAllowedCrashReportSending() || crashReportService().isEmpty() || !crashDumpFilesExist())
        return;
    auto *report = new CZipCrashReport(parent, product, {}, {}, CStorageLocation::crashFilesPath());
    QObject::connect(report, &CZipCrashReport::resultOfSend, report, &QObject::deleteLater);
    if (CHECK("sendCrashReportUnasked", report->createCrashReport()))
        report->sendCrashReport();
    else
        delete report;
}

CZipCrashReport::CZipCrashReport(QObject *parent, const QString &product, const QString &email,
                                 const QString &comments, const QString &crashFolder)
    : QObject(parent),
      m_product(product),
      m_email(email),
      m_comments(comments),
      m_zipPath(QDir(crashFolder)
                    .filePath("CrashReport_" +
                              QDateTime::currentDateTime().toString("yyyyMMddhhmmss") + ".zip")),
      m_transport(new QtSoapHttpTransport(this))
{
    connect(m_transport, qOverload<>(&QtSoapHttpTransport::responseReady), this, [this] {
        const bool isSent = !m_transport->getResponse().isFault();
        if (isSent)
            QFile::remove(m_zipPath);
        emit resultOfSend(isSent);
    });
}

bool CZipCrashReport::createCrashReport()
{
    copyLogs();
    return writeDescription() &&
           CompressDirAndClearContent(QDir(CStorageLocation::crashTempFilesPath()),
                                      QFileInfo(m_zipPath));
}

bool CZipCrashReport::writeDescription() const
{
    QFile file(CStorageLocation::crashTempFilesPath() + "report.xml");
    if (!file.open(QIODevice::WriteOnly))
        return false;
    QXmlStreamWriter xml(&file);
    xml.setAutoFormatting(true);
    xml.writeStartDocument();
    xml.writeStartElement("report");
    xml.writeTextElement("product", m_product);
    xml.writeTextElement("version", productVersion());
    xml.writeTextElement("email", m_email);
    xml.writeTextElement("comments", m_comments);
    for (const auto &[name, value] : m_details.asKeyValueRange())
        xml.writeTextElement(name, value);
    xml.writeEndDocument();
    return !xml.hasError();
}

void CZipCrashReport::copyLogs() const
{
    const QDir logs(CStorageLocation::loggerFilesPath());
    for (const QString &name : logs.entryList(QDir::Files)) {
        const QString source = logs.filePath(name);
        const QString target = CStorageLocation::crashTempFilesPath() + name;
        writeLog('D', "CZipCrashReport::copyLogs",
                 QStringLiteral("Copy file \"%1\" to \"%2\"").arg(source, target));
        QFile::remove(target);
        QFile::copy(source, target);
    }
}

void CZipCrashReport::sendCrashReport()
{
    const QUrl service = crashReportService();
    QFile file(m_zipPath);
    if (service.isEmpty() || !file.open(QIODevice::ReadOnly) || file.size() == 0) {
        emit resultOfSend(false);
        return;
    }
    const QString uri = "urn:crashreports";
    QtSoapMessage request;
    request.setMethod({"ReportCrash", uri});
    request.addMethodArgument("platform", {}, "linux");
    request.addMethodArgument("product", {}, m_product);
    request.addMethodArgument("version", {}, productVersion());
    request.addMethodArgument("report", {}, QString::fromLatin1(file.readAll().toBase64()));
    m_transport->setAction("ReportCrash");
    m_transport->submitRequest(request, service);
}
