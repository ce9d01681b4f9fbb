#pragma once

#include <QKeySequence>
#include <QToolBar>

class QLabel;

/// The text with its shortcut in brackets, and without the marks of shortcut letters. The mask may
/// hold a longer text for the shortcut, with "%1" in its place.
QString toolTipWithShortcut(const QString &text, const QKeySequence &shortcut,
                            const QString &mask = {});
/// Empty for no action.
QString actionToolTipWithShortcut(const QAction *action, const QString &mask = {});

/// The bar at the top of the main window.
///
/// The Save As action and what follows it stand at its right end. Tool tips show the shortcuts of
/// the actions whose property "addShortcutForToolbarTip" is set.
class CMainWindowTopToolBar : public QToolBar
{
    Q_OBJECT

public:
    explicit CMainWindowTopToolBar(QWidget *parent);

    /// Gives the action a button with room for an icon that is wider than the others.
    void addWideButton(QAction *action, QAction *before);
    /// Shows which picture of how many is open. Created by the first call, before this action.
    void addImageCounter(QAction *before);
    void setImageCounter(const QString &text);

    bool eventFilter(QObject *watched, QEvent *event) override;

protected:
    void actionEvent(QActionEvent *event) override;

private:
    void setUpButton(QAction *action);

    QLabel *m_imageCounter = nullptr;
};
