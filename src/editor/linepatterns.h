#pragma once

#include <QColor>
#include <QIcon>
#include <QPixmap>

#include <array>

/// A line pattern of an icon in another colour. Its last row keeps the icon's own, which sets the
/// line off from the picture.
QPixmap tintedIconPixmap(const QIcon &icon, const QColor &color, bool wide);

/// The patterns in which tools draw their lines.
class CLineIconSet
{
public:
    CLineIconSet();

    void setColor(const QColor &color);
    const QPixmap &solid(bool hovered) const { return m_pixmaps[hovered ? 1 : 0]; }
    const QPixmap &dashed(bool hovered) const { return m_pixmaps[hovered ? 3 : 2]; }

private:
    std::array<QIcon, 4> m_icons;
    std::array<QPixmap, 4> m_pixmaps;
};

// The colour that the correction tools draw their lines in, kept in the settings.
QColor loadEdgePenColor();
void saveEdgePenColor(const QColor &color);
