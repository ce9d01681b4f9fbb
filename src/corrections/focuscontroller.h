#pragma once

#include <QEvent>
#include <QList>
#include <QObject>
#include <QPointer>

/// Items of a scene send themselves this event when they are pressed, as no filter sees the press.
inline constexpr auto kItemPressEvent = static_cast<QEvent::Type>(QEvent::User + 1);

/// Moves the keyboard focus along a list of widgets or graphics objects with Tab and Shift+Tab.
///
/// It goes on from the one that the user clicked last. What can't take the focus is skipped.
/// Objects get it with `Qt::TabFocusReason`.
class FocusController : public QObject
{
    Q_OBJECT

public:
    FocusController(const QList<QObject *> &items, QObject *parent);

public slots:
    void activate();
    /// While the user drags one of the items.
    void deactivate();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// Whether that changed where Tab goes on from.
    bool onPressed(QObject *watched);
    bool moveFocus(int step);

    QList<QPointer<QObject>> m_items;
    qsizetype m_current = -1;
    quint64 m_lastPress = 0;
};
