#pragma once

#include <QAtomicInt>

#include <functional>

/// Returns whether a wait may end. Called on the waiting thread, often: it must be quick.
using ICustomWaitPredicate = std::function<bool()>;

/// Waits without processing events, for threads without a user interface.
void waitBlocking(const ICustomWaitPredicate &predicate);
/// Processes events while it waits. Excluded clicks and keys come when the wait is over.
void waitNonBlocking(const ICustomWaitPredicate &predicate, bool excludeUserInput);

void waitBlockingAtomicIntValue(const QAtomicInt &atomic, int value);
void waitNonBlockingAtomicIntValue(const QAtomicInt &atomic, int value, bool excludeUserInput);
