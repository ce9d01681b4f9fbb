#pragma once

#include <QString>

namespace JUV_NAMESPACE {

/// Messages for the moment when nothing works any more, translated while everything still does.
class CErrStrings
{
public:
    CErrStrings() { Retranslate(); }

    /// Takes the texts of the current language. Call it again when the language changes.
    void Retranslate();

    void ShowSmallFreeSpaceDialog() const;
    void ShowOutOfMemoryDialog() const;
    void ShowOutOfMemoryInPhotoshopDialog() const;
    void ShowUnhandledExceptionDialog() const;

private:
    QString m_title;
    QString m_smallFreeSpace;
    QString m_outOfMemory;
    QString m_outOfMemoryInHost;
    QString m_unhandledException;
};

} // namespace JUV_NAMESPACE
