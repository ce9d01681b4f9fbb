#pragma once

#include "bridge/imageorientation.h"
#include "correctionitems.h"
#include "corrections/basecorrectionmodule.h"
#include "linetoolpane.h"

#include <QPointer>

/// What perspective and horizon have in common: a tool with lines on the picture. A preview or
/// closing the tool applies them to the correction.
class CBaseKeystoningCorrection : public CBaseCorrectionModule
{
    Q_OBJECT

public:
    using CBaseCorrectionModule::CBaseCorrectionModule;

    bool isToolBasedCorrection() const override { return true; }
    bool changesShape() const override { return true; }
    void restoreState(const QByteArray &state) override;

    CBaseCorrectionToolPane *createToolPaneWidget(QWidget *parent) override;
    void updateToolIcon() override;

public slots:
    /// All tools draw their lines in one colour, which is remembered.
    virtual void setToolColor(const QColor &color);

protected:
    void doInitialize() override;
    /// Creates the items of a tool. The scene owns them.
    CCorrectionItems *createCorrectionItems(const CCorrectionItems::Layout &layout,
                                            const QString &prefix);

    /// Null when there is nothing to set for the open tool.
    virtual LineToolPane *newToolPane(QWidget *parent) = 0;
    /// Updates a pane to the state of the tool.
    virtual void updateToolPane(LineToolPane &pane) = 0;
    void setPreviewButtonEnabled(bool enabled);
    bool isPreviewButtonEnabled() const { return m_previewEnabled; }

    /// Applies to the correction what the user did with the lines.
    virtual void onPreviewClicked() = 0;
    virtual void onNodeOrEdgePosChanged(QGraphicsObject *item, bool applyNow) = 0;
    /// The corrected picture has another geometry now, or is turned.
    virtual void transformOutParamsChanged() = 0;

    /// Whether perspective, horizon or both are on. To the engine they are one correction.
    bool isAnyKeystoningEnabled() const;

    /// How the picture is shown.
    ImageOrientation orientation() const;

    /// Shows or hides the items of the tool.
    void setToolVisible(bool visible);
    void pushMoveCommand(const QGraphicsObject *item);

private:
    QPointer<LineToolPane> m_toolPane;
    bool m_previewEnabled = false;
};
