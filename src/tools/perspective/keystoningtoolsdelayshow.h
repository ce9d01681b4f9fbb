#pragma once

#include "utils/singleshottimer.h"

class IProcessEngine;

/// Waits until the corrections no longer change, so that a tool's lines don't appear in the wrong
/// places.
class CKeystoningToolsDelayShow : public QObject
{
    Q_OBJECT

public:
    explicit CKeystoningToolsDelayShow(const IProcessEngine &engine);

    void show();
    void cancel() { m_timer.stop(); }

signals:
    void due();

private:
    SingleshotTimer m_timer;
};
