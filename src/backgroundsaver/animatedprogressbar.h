#pragma once

#include <QProgressBar>
#include <QTimer>

/// A progress bar whose stripes move while work goes on, even when the progress is unknown.
class AnimatedProgressBar : public QProgressBar
{
    Q_OBJECT

public:
    explicit AnimatedProgressBar(QWidget *parent = nullptr);

    void startAnimation();
    /// The stripes stay where they are.
    void stopAnimation();

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QTimer m_timer;
    int m_frame = 0;
};
