#pragma once

#include <QAbstractListModel>

#include <optional>

/// A ratio of width to height, under the name that the user sees.
struct AspectRatio
{
    static constexpr double kUnconstrained = -1;
    static constexpr double kPreserve = 0; ///< the picture's own

    QString label;
    double ratio = kPreserve;
};

/// The list of an `ARWidget`: given ratios, a separator, an entry to add one, and the user's own.
///
/// The user's ratios are kept in the settings, the latest first.
class ARModel : public QAbstractListModel
{
    Q_OBJECT

public:
    explicit ARModel(const QList<AspectRatio> &ratios, QObject *parent = nullptr);

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

    int addCustomRow() const { return m_firstCustomRow - 1; }

    /// -1 for a row that doesn't exist.
    double ratioByIndex(int row) const;
    /// -1 when no row has this ratio.
    int indexOfRatio(double ratio) const;
    /// An untranslated word for the kind of ratio, or a given ratio's own name.
    QString ratioDisplayByIndex(int row) const;

    /// Returns the row of a ratio, which becomes one of the user's own if it is new.
    int addRatio(const AspectRatio &ratio);

    /// Reads "16/9", reduced and within 1/10 and 10/1.
    static std::optional<AspectRatio> parseRatio(const QString &text);
    static const QString &ratioPattern();

private:
    int separatorRow() const { return m_firstCustomRow - 2; }
    void loadCustomRatios();
    void saveCustomRatios() const;

    QList<AspectRatio> m_rows;
    int m_firstCustomRow;
};
