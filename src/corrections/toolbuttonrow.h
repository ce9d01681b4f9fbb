#pragma once

#include <QList>
#include <QWidget>

class CHiDpiPaletteToolButton;
class QToolButton;

/// The buttons of a correction panel: the automatic correction, and beside it one for each tool.
///
/// They never change by themselves. The panel shows what is in force, so that a click which leads
/// to nothing leaves no trace.
class ToolButtonRow : public QWidget
{
    Q_OBJECT

public:
    struct Tool
    {
        const char *name;
        /// The beginning of its files' path. They end in "_idle.svg" and "_selected.svg"; a tool
        /// that can be in force while it is closed has "_active.svg", too.
        const char *icon;
        int width;
        int iconSize = 24;
        bool standsApart = false; ///< else it is joined to its neighbours
    };

    /// Null for corrections that have no automatic one.
    ToolButtonRow(const char *autoName, const QList<Tool> &tools, QWidget *parent);

    /// To disable it, or say more about it.
    QToolButton *automaticButton() const { return m_automatic; }

    void setTexts(const QString &automatic, const QStringList &toolTips);
    /// The tool that is open, or whose correction is in force although it is closed; -1 for none.
    void showTools(int open, int inForce);
    void showAutomatic(bool on);

signals:
    // By the user; `on` is the state they want
    void automaticClicked(bool on);
    void toolClicked(int tool, bool on);

private:
    void setIcons(int tool, bool inForce);

    void createAutomatic(const char *name);
    void createTool(int index);

    const QList<Tool> m_tools;
    QToolButton *m_automatic = nullptr;
    QList<CHiDpiPaletteToolButton *> m_buttons;
};
