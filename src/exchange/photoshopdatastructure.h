#pragma once

#include <QByteArray>
#include <QMap>
#include <QString>

#include <memory>

namespace JUV_NAMESPACE {

/// A request of a host application, and our answer to it: named values in one file, and the pixels
/// in a second one beside it.
///
/// Pixels are packed RGB samples of 8 or 16 bits.
class PhotoshopDataStructure
{
public:
    /// What the host finds under "exitCode".
    enum ExitCode { Saved = 0, NothingSaved = 3, Failed = -1 };

    struct Pixels
    {
        std::shared_ptr<void> samples;
        int width = 0;
        int height = 0;
        int depth = 0; ///< bits a sample
    };

    explicit PhotoshopDataStructure(const QString &filePath = {}) : m_filePath(filePath) {}

    /// False when the file can't be read, or is damaged.
    bool read();
    /// Null when the file with the pixels is missing or has another size than promised.
    Pixels readPixels() const;
    /// The host never finds a code of success beside pixels that aren't whole.
    bool writeAnswer(const void *samples, int width, int height, int depth);
    bool writeAnswer(ExitCode code);

    int intValue(const QByteArray &key, int absent = 0) const;
    QByteArray stringValue(const QByteArray &key) const;
    QByteArray bytesValue(const QByteArray &key) const;
    void setIntValue(const QByteArray &key, int value);

    /// Whether the host's side still waits for the answer.
    bool isServerProcessRunning() const;

private:
    struct DataVariant
    {
        qint32 type = 0;
        QByteArray payload;
    };

    QString imageFilePath() const { return m_filePath + "-image"; }
    bool writeValues() const;

    QString m_filePath;
    QMap<QByteArray, DataVariant> m_values;
};

} // namespace JUV_NAMESPACE
