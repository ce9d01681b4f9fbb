#pragma once

/// Who the program works for. Settings and other programs know these numbers.
enum class ApplicationMode {
    Undefined = 0,
    Standalone = 1,
    Photoshop = 2,
    Lightroom = 3,
    Aperture = 4,
};
