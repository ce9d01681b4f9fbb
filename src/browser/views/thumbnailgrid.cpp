#include "thumbnailgrid.h"

#include <algorithm>

int gridCellWidth(int available, int wanted)
{
    const int smallest = std::max(1, available / kMostColumns);
    const int largest = std::max(smallest, available / kFewestColumns);
    const int width = std::clamp(wanted, smallest, largest);
    const int columns = std::max(1, available / width);
    const int left = available % width;
    if (left <= columns || width > available)
        return width;
    return std::clamp(width + (left - 1) / columns, smallest, largest);
}
