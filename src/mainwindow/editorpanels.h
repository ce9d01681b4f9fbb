#pragma once

#include <QObject>

class CDockWidget;
class CSettingsWidget;
class QAction;
class QScrollArea;
class QToolButton;
class QWidget;

/// The dock beside the picture, with the settings of all corrections.
class EditorPanels : public QObject
{
    Q_OBJECT

public:
    struct Widgets
    {
        CDockWidget *dock;
        QScrollArea *scrollArea; // in the dock, around the settings
        CSettingsWidget *settings;
        QWidget *edge; // of the picture, where the dock is
        QToolButton *edgeButton;
        QAction *toggle; // shows and hides the dock, as the button does
    };

    EditorPanels(const Widgets &widgets, QObject *parent);

    /// The end of a session may have closed the floating dock before the window.
    void onWindowClosing();
    /// Remembers where the dock is, if it is shown at all.
    void saveDocksSettings() const;
    /// They are hidden while the browser is shown.
    void setEditorDocksVisible(bool visible);
    void setEditingEnabled(bool enabled);
    void retranslate();

signals:
    void resetAllRequested();

private:
    void loadDocksSettings();
    void onShowOrHideDockWidget();
    void updateDockToggleState();
    void updatePanelWidth();

    const Widgets m_ui;
    QToolButton *m_resetAllButton;
    bool m_visible = false; // as long as a picture is shown
};
