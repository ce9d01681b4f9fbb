#pragma once

#include <QObject>

class QKeyEvent;

/// Marks the presses by which a held key repeats, where the system doesn't.
///
/// Some virtual machines and remote desktops send press after press, or a release before each one.
/// Actions that don't repeat ignore them.
class HeldKeys : public QObject
{
public:
    explicit HeldKeys(QObject *parent);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    bool isRepeat(const QKeyEvent &press) const;

    // The last key, as the system has reported it
    int m_key = 0;
    quint32 m_scanCode = 0;
    bool m_isDown = false;
    quint64 m_time = 0; // of its last press or release

    bool m_isRepeated = false;
};
