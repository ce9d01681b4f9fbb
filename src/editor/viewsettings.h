#pragma once

/// What the user has chosen for all views. The settings keep it.
namespace ViewSettings {

inline constexpr int kUsualBackground = 27;
/// The level of grey around the pictures, 0 to 255.
int background();
void setBackground(int level);

inline constexpr int kSmallestGridCell = 5;
inline constexpr int kLargestGridCell = 200;
inline constexpr int kUsualGridCell = 50;
/// The side of a cell of the grid overlay.
int gridCell();
void setGridCell(int side);

/// Whether the sizes of pictures and of the crop are shown.
bool isImageSizeShown();
void showImageSize(bool shown);

} // namespace ViewSettings
