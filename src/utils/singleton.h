#pragma once

/// Gives a class one object for the whole process, created on first use.
///
/// The class keeps its constructor private and befriends its `Singleton`.
template <typename Class>
class Singleton
{
public:
    static Class &instance()
    {
        static Class s_instance;
        return s_instance;
    }

    Singleton(const Singleton &) = delete;
    Singleton &operator=(const Singleton &) = delete;

protected:
    Singleton() = default;
    ~Singleton() = default;
};
