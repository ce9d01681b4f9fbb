#pragma once

#include <QList>
#include <QSet>
#include <QString>

#include <optional>

/// What the name of a lens says, however cameras and collections write it.
struct LensName
{
    /// At the shortest and at the longest focal length; 0 when the name lacks it.
    struct Range
    {
        double first = 0;
        double last = 0;
    };
    Range focalLength;          ///< in millimetres
    Range aperture;             ///< the widest, as f-number
    QSet<QString> words;        ///< all else, in small letters: maker, mount, series, generation
    QSet<QString> alternatives; ///< those words of which a lens has only some: "II/L/WR"

    static LensName of(const QString &text);
};

/// The lens of a picture, as far as names identify it.
class UsedLens
{
public:
    /// From the name that the camera writes, and those that belong to the lens's number: several,
    /// with "|" between them, when other lenses share it.
    UsedLens(const QString &written, const QString &numbered, bool isNumberUnique);

    /// 0 when it is the measured lens, and nothing when it can't be. All other numbers leave it to
    /// the user to decide: the smaller, the likelier.
    std::optional<int> difference(const LensName &measured, const LensName &maker) const;

private:
    QList<LensName> m_names;
    bool m_areGuesses = false;
};
