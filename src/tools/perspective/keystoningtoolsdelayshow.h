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

    void show() { m_timer.start(kUsualDelayMs); }
    void cancel() { m_timer.stop(); }

signals:
    void due();

private:
    static constexpr int kUsualDelayMs = 200;

    SingleshotTimer m_timer;
};
