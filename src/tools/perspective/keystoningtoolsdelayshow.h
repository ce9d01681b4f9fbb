#pragma once

#include "utils/singleshottimer.h"

class IProcessEngine;

/// Waits until the corrections have come to rest, so that a tool's lines don't appear beside their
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
