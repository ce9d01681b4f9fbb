#pragma once

#include <QObject>
#include <QPointer>

class CBaseCorrectionModule;
class CRulerTool;
class ICorrectionModuleHost;
class QAction;
class QWidget;

/// The strip under the picture, with the controls of the open tool or of the guides.
class ToolStrip : public QObject
{
    Q_OBJECT

public:
    ToolStrip(QWidget &strip, QAction &editGuides, ICorrectionModuleHost &corrections,
              CRulerTool &ruler);

private:
    void update();
    void onGuideEditToggled(bool on);
    void show(QWidget *controls);
    void clear();

    QWidget &m_strip;
    QAction &m_editGuides;
    ICorrectionModuleHost &m_corrections;
    CRulerTool &m_ruler;
    const CBaseCorrectionModule *m_openTool = nullptr;
    QPointer<QWidget> m_controls; // of that tool
};
