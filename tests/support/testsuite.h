#pragma once

#include <QObject>

#include <functional>
#include <memory>

/// The test classes of one program. Each is registered by `TEST_CLASS` at the end of its file.
namespace TestSuite {
using Maker = std::function<std::unique_ptr<QObject>()>;
bool add(const char *className, Maker maker);
} // namespace TestSuite

#define TEST_CLASS(Class) \
    [[maybe_unused]] static const bool s_registered##Class = \
        TestSuite::add(#Class, [] { return std::make_unique<Class>(); });
