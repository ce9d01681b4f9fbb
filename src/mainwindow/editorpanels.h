#pragma once

#include "windowcontext.h"

#include <QObject>
#include <QString>

class CRulerTool;
class QToolButton;

/// The panels around the picture: the dock with the settings of all corrections, and the strip for
/// the open tool or the guides.
class EditorPanels : public QObject
{
    Q_OBJECT

public:
    EditorPanels(const WindowContext &context, CRulerTool *ruler);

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
    int availableDockHeight() const;
    void onShowOrHideDockWidget();
    void updateDockToggleState();
    void updatePanelWidth();

    void updateToolPane();
    void onGuideEditToggled(bool on);
    void clearToolPane();

    const WindowContext m_context;
    CRulerTool *m_ruler;
    QToolButton *m_resetAllButton;
    bool m_visible = false; // as long as a picture is shown
    QString m_activeTool;
};
