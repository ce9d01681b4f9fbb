#pragma once

/// Collects the many small turns that a touchpad reports into the notches of a wheel.
class WheelNotches
{
public:
    /// A notch of a real wheel counts 120.
    explicit WheelNotches(int size = 120) : m_size(size) {}

    /// How many notches are full with this turn; negative towards the user.
    int turn(int delta)
    {
        if ((delta < 0 && m_rest > 0) || (delta > 0 && m_rest < 0))
            m_rest = 0; // a change of mind
        m_rest += delta;
        const int notches = m_rest / m_size;
        m_rest -= notches * m_size;
        return notches;
    }

private:
    int m_size;
    int m_rest = 0;
};
