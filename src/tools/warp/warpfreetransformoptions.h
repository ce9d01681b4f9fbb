#pragma once

#include "abstractwarpgridoptionswidget.h"

/// The options for moving, turning and scaling selected points.
class WarpFreeTransformOptions : public AbstractWarpGridOptionsWidget
{
    Q_OBJECT

public:
    explicit WarpFreeTransformOptions(QWidget *anchor);

protected:
    QString title() const override { return modeText(editMode()); }
    QString modeText(EditMode mode) const override;
};
