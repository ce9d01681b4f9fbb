#pragma once

#include <QByteArray>
#include <QString>
#include <QtPlugin>

/// An object whose whole state can be kept as bytes and restored, for undo. No file ever has them.
class ISerializableInterface
{
public:
    virtual ~ISerializableInterface() = default;

    virtual QByteArray serialize() const = 0;
    /// Unreadable bytes change nothing. With `reprocess`, the picture is rendered again; the text
    /// names the step that is undone or redone, if any.
    virtual void deserialize(const QByteArray &state, bool reprocess,
                             const QString &actionText) = 0;
    /// The key of the state among those of other objects.
    virtual QString identifier() const = 0;
};

Q_DECLARE_INTERFACE(ISerializableInterface, "104F2567-D45C-4219-8719-C5A207397CDC")
