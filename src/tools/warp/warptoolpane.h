#pragma once

#include "abstractwarpgridoptionswidget.h"
#include "corrections/basecorrectiontoolpane.h"
#include "gridsize.h"

class ColorSwatch;
class QCheckBox;
class WarpAnamorphosisOptions;
class WarpFreeTransformOptions;
class WarpPerspectiveOptions;

/// The bar of the warp tool. The options of the present mode float above it.
class CWarpToolPane : public CBaseCorrectionToolPane
{
    Q_OBJECT

public:
    using EditMode = AbstractWarpGridOptionsWidget::EditMode;

    CWarpToolPane(QWidget *parent, ICorrectionModuleHost *host, const QString &moduleId);
    ~CWarpToolPane() override;

    /// Shows the options of the mode.
    void setMode(EditMode mode);
    void setGridColor(const QColor &color);
    void setGridSizeIcon(Warp::GridSize size);

    AbstractWarpGridOptionsWidget *currentOptions() const { return m_current; }
    WarpPerspectiveOptions *perspectiveOptions() const { return m_perspective; }
    WarpAnamorphosisOptions *anamorphosisOptions() const { return m_anamorphosis; }
    QList<AbstractWarpGridOptionsWidget *> allOptions() const;

signals:
    /// Whether the mouse is over the bar or the options.
    void hovered(bool inside);
    /// By the user.
    void modeChosen(AbstractWarpGridOptionsWidget::EditMode mode);

protected:
    void enterEvent(QEnterEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void retranslate() override;

private:
    struct Group
    {
        CHiDpiPaletteToolButton *button;
        QPointer<AbstractWarpGridOptionsWidget> options;
    };

    void createControls();
    void addGroup(const char *name, AbstractWarpGridOptionsWidget *options);
    void updateOptionsVisibility();

    QLabel *m_colorLabel;
    ColorSwatch *m_color;
    QLabel *m_modeLabel;
    QCheckBox *m_showOptions;

    // They belong to the window, which may go first.
    QPointer<WarpFreeTransformOptions> m_freeTransform;
    QPointer<WarpPerspectiveOptions> m_perspective;
    QPointer<WarpAnamorphosisOptions> m_anamorphosis;
    QPointer<AbstractWarpGridOptionsWidget> m_current;
    QList<Group> m_groups;
};
