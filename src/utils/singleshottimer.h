#pragma once

#include <QTimer>

/// A timer that fires once for each start.
class SingleshotTimer : public QTimer
{
public:
    explicit SingleshotTimer(int milliseconds = 0)
    {
        setSingleShot(true);
        setInterval(milliseconds);
    }
};
