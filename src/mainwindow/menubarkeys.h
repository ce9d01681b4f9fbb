#pragma once

#include <QObject>

class QMenuBar;

/// Gives the keyboard to the menu bar while the user walks through it, and back afterwards.
class MenuBarKeys : public QObject
{
public:
    explicit MenuBarKeys(QMenuBar &bar);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void leave();

    QMenuBar &m_bar;
};
