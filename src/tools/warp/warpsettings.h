#pragma once

#include "corrections/basecorrectionsettings.h"
#include "gridsize.h"

#include <QVariantMap>

class QLabel;
class QToolButton;
class SpinBox;

/// The settings panel of the warp: how fine its lattice is. Choosing that opens the tool.
class CWarpSettings : public CBaseCorrectionSettings
{
    Q_OBJECT

public:
    CWarpSettings(CBaseCorrectionModule &module, QWidget *parent);

    /// That of the open tool; none when it is closed.
    void setPreset(Warp::GridSize size);
    /// That of a lattice which bends the picture; its button is marked.
    void setAppliedPreset(Warp::GridSize size);
    bool isLinked() const { return m_linked; }

    QVariantMap serialize() const;
    void deserialize(const QVariantMap &state);

    /// The icon of the preset that a size belongs to.
    static QString iconOf(Warp::GridSize size);

public slots:
    void modulesStateWasChanged() override {}
    void onResetForNewImage() override;

signals:
    /// By the user, who may also have linked rows and columns.
    void warpGridStateChanged(Warp::GridSize size);

protected:
    void retranslate() override;
    void onToolClicked(int preset, bool on) override;

private:
    void createControls();
    void updateControls();

    void choose(Warp::GridSize size);
    void onLinkClicked();
    Warp::GridSize customSize() const;
    /// From the stored picture, on which the lattice lies, to the displayed one, or back.
    Warp::GridSize turned(Warp::GridSize size) const;

    Warp::GridSize m_current;
    Warp::GridSize m_applied;
    Warp::GridSize m_custom; // the user's latest
    bool m_linked = false;

    QLabel *m_gridLabel;
    ToolButtonRow *m_tools;
    QWidget *m_details;
    QLabel *m_rowsColumnsLabel;
    SpinBox *m_rows;
    SpinBox *m_columns;
    QToolButton *m_link;
    QToolButton *m_subdivide;
    QToolButton *m_merge;
};
