#include "background.h"

QThreadPool *backgroundThreads()
{
    static auto *const s_threads = [] {
        auto *const threads = new QThreadPool;
        threads->setMaxThreadCount(100); // most may hang
        return threads;
    }();
    return s_threads;
}
