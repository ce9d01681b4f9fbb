#pragma once

#include <QAbstractButton>
#include <QPointer>

class CBalloonMenu;
class QMenu;

/// A flat button that shows its actions in a balloon menu for as long as it is checked.
class CBalloonMenuButton : public QAbstractButton
{
    Q_OBJECT

public:
    explicit CBalloonMenuButton(QWidget *parent);
    ~CBalloonMenuButton() override;

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return sizeHint(); }

signals:
    /// The menu is about to be shown; what it holds may still be changed.
    void menuWasCreated(QMenu *menu);
    void menuAboutToHide();
    void menuAboutToShow();
    void menuHovered(QAction *action);
    void menuTriggered(QAction *action);

protected:
    void moveEvent(QMoveEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void togglePopupMenu();
    QRect globalRect() const;

    QPointer<CBalloonMenu> m_menu;
};
