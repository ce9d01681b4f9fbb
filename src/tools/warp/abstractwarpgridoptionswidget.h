#pragma once

#include "floatingwidget.h"
#include "latticechange.h"

class CFloatBubbleCESlider;
class CHiDpiPaletteToolButton;
class QHBoxLayout;
class QLabel;
class QVBoxLayout;
class SerializableCheckBox;

/// The options of one way to change the warp lattice: its modes, and how far a change reaches.
///
/// It shows what is set, and emits signals for what the user does.
class AbstractWarpGridOptionsWidget : public FloatingWidget
{
    Q_OBJECT

public:
    enum EditMode {
        ModeMove = 0,
        ModeScale = 1,
        ModeRotate = 2,
        ModeHVAnamorphosis = 3,
        ModeDiagonal = 4,
        ModeHorizon = 5,
        ModeForceParallel = 6,
        ModeEightPoint = 7,
        ModeNone = 8,
    };
    Q_ENUM(EditMode)

    static bool isAnamorphosis(EditMode mode)
    {
        return mode == ModeHVAnamorphosis || mode == ModeDiagonal;
    }
    static bool isPerspective(EditMode mode)
    {
        return mode >= ModeHorizon && mode <= ModeEightPoint;
    }

    bool hasMode(EditMode mode) const;
    EditMode editMode() const { return m_mode; }
    virtual void setEditMode(EditMode mode);

    Warp::Options options() const;
    void setOptions(const Warp::Options &options);

    /// An empty text takes the last one away.
    virtual void setWarning(const QString &text);

signals:
    // By the user
    void modeChosen(AbstractWarpGridOptionsWidget::EditMode mode);
    void propagationValueChanged();
    void propagationValueChosen();
    void stickyBordersChanged();

protected:
    struct Mode
    {
        EditMode mode;
        const char *name;
        QString idleIcon;
        QString selectedIcon;
        QSize iconSize;
    };
    /// The identifier is that of the check box in saved states.
    AbstractWarpGridOptionsWidget(QWidget *anchor, const QList<Mode> &modes,
                                  const char *stickyBordersId);

    /// In the present mode.
    virtual QString title() const = 0;
    virtual QString modeText(EditMode mode) const = 0;
    virtual void retranslate();

    QVBoxLayout *rows() const { return m_rows; }
    QHBoxLayout *titleRow() const { return m_titleRow; }
    CFloatBubbleCESlider *addSlider(const char *name, int row, double to);
    /// For changes that move all points anyway.
    void hidePropagation();
    /// Where rows of their own begin.
    static constexpr int kOwnRows = 2;

    void changeEvent(QEvent *event) override;

private:
    QLayout *createModes(const QList<Mode> &modes);
    QLayout *createBorders(const char *id);
    void showTitle();

    struct ModeButton
    {
        EditMode mode;
        CHiDpiPaletteToolButton *button;
    };
    QList<ModeButton> m_modes;
    EditMode m_mode;
    QString m_warning;

    QVBoxLayout *m_rows;
    QHBoxLayout *m_titleRow;
    QLabel *m_title;
    QLabel *m_bordersLabel;
    SerializableCheckBox *m_borders;
    CFloatBubbleCESlider *m_propagation;
};
