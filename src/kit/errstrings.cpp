#include "errstrings.h"

#include "utils/productname.h"

#include <QApplication>
#include <QDir>
#include <QMessageBox>
#include <QStorageInfo>

#include <cstdio>

namespace JUV_NAMESPACE {
namespace {

constexpr size_t kReserve = 8 << 20; // enough for a message box with its fonts

} // namespace

void CErrStrings::Retranslate()
{
    const QString root = QStorageInfo(QDir::tempPath()).rootPath();
    const QString volume = root.isEmpty() ? QDir::rootPath() : root; // unknown in containers
    m_title = QObject::tr("Error");
    m_smallFreeSpace = QObject::tr("Windows small space message on drive %1").arg(volume);
    m_outOfMemory = QObject::tr("Out of memory. Program will be closed.");
    m_outOfMemoryInHost =
        QObject::tr("%1 has run out of memory. The application may now become unstable. Please "
                    "close %2 and Photoshop, quit all other programs running, and try again.")
            .arg(kProductName, kProductName);
    m_unhandledException = QObject::tr("Unhandled exception. Program will be closed.");
    m_reserve = std::make_unique_for_overwrite<char[]>(kReserve);
}

void CErrStrings::show(const QString &text)
{
    m_reserve.reset();
    std::fprintf(stderr, "%s: %s\n", qPrintable(m_title), qPrintable(text));
    if (qobject_cast<QApplication *>(QCoreApplication::instance()))
        QMessageBox::critical(QApplication::activeWindow(), m_title, text);
}

} // namespace JUV_NAMESPACE
