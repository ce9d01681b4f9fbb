#pragma once

#include <QKeySequence>
#include <QObject>

#include <functional>

class CBeforeAfterView;

/// Shows the picture as it was before its corrections, for as long as a button or key is held.
class CBeforeVsAfterSceneSwitcher : public QObject
{
    Q_OBJECT

public:
    /// Takes the shortcut that shows the picture before, and a getter for the view to switch.
    CBeforeVsAfterSceneSwitcher(const QKeySequence &shortcut,
                                std::function<CBeforeAfterView *()> view, QObject *parent);

    bool eventFilter(QObject *watched, QEvent *event) override;

public slots:
    void switchFromAfterToBefore() { switchScene(true); }
    void switchFromBeforeToAfter() { switchScene(false); }
    void switchScene(bool bToBefore);

signals:
    void sceneChanged(bool bToBefore);

private:
    const QKeySequence m_shortcut;
    const std::function<CBeforeAfterView *()> m_view;
    bool m_showsBefore = false;
};
