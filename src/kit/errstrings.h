#pragma once

#include <QString>

#include <memory>

namespace JUV_NAMESPACE {

/// Messages for fatal errors, translated while everything still works.
///
/// It reserves some memory, which is released for the first message.
class CErrStrings
{
public:
    CErrStrings() { Retranslate(); }

    /// Takes the texts of the current language. Call it again when the language changes.
    void Retranslate();

    void ShowSmallFreeSpaceDialog() { show(m_smallFreeSpace); }
    void ShowOutOfMemoryDialog() { show(m_outOfMemory); }
    void ShowOutOfMemoryInPhotoshopDialog() { show(m_outOfMemoryInHost); }
    void ShowUnhandledExceptionDialog() { show(m_unhandledException); }

private:
    void show(const QString &text);

    std::unique_ptr<char[]> m_reserve;
    QString m_title;
    QString m_smallFreeSpace;
    QString m_outOfMemory;
    QString m_outOfMemoryInHost;
    QString m_unhandledException;
};

} // namespace JUV_NAMESPACE
