#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

/// Runs both by turns, so that other load on the machine meets both, and prints their line.
template <typename Ours, typename Reference>
void compare(const char *name, Ours ours, Reference reference, int rounds = 9)
{
    const auto milliseconds = [](auto &work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
            .count();
    };
    std::vector<double> our;
    std::vector<double> other;
    for (int i = 0; i < rounds; ++i) {
        our.push_back(milliseconds(ours));
        other.push_back(milliseconds(reference));
    }
    const double ourBest = *std::min_element(our.begin(), our.end());
    const double otherBest = *std::min_element(other.begin(), other.end());
    std::printf("%s\t%.1f\t%.1f\t%.2f\n", name, ourBest, otherBest, ourBest / otherBest);
}
