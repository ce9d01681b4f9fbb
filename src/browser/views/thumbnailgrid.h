#pragma once

// The cells of the thumbnails view are squares, two to ten in a row.

inline constexpr int kFewestColumns = 2;
inline constexpr int kMostColumns = 10;

/// The width of a cell near the wanted one, such that the cells of a row fill the available width.
int gridCellWidth(int available, int wanted);
