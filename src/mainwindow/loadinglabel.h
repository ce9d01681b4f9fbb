#pragma once

#include "editor/popuplabel.h"

#include <functional>

/// Shows the progress of a picture that takes long to load, and how to cancel it.
class LoadingLabel : public CPopupLabel
{
    Q_OBJECT

public:
    /// The progress is within 0 and 1.
    LoadingLabel(QWidget *parent, std::function<double()> progress);

    void start();
    void stop();

private:
    void update();

    const std::function<double()> m_progress;
    QTimer m_timer;
};
