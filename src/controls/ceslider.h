#pragma once

#include "bridge/cedualstring.h"
#include "rangemapper.h"
#include "utils/serialization.h"

#include <QWidget>

class CInternalSlider;
class QLabel;

/// A captioned slider that stands for one parameter of the correction engine.
///
/// It never changes the engine itself. It emits `parameterChanged` for every new value, and
/// `valueChangedManually` when the user has finished a change, which is the time for an undo step.
class CESlider : public QWidget, public SerializableUiImpl
{
    Q_OBJECT
    Q_INTERFACES(SerializableUiImpl ISerializableInterface)

public:
    /// A wide caption aligns the sliders of a panel. The margin keeps a narrow one off its slider.
    CESlider(QWidget *parent, bool wideCaption, int captionMargin);

    void initAs(const QString &title, int singleStep, const RangeMapper &mapper);
    void setTitle(const QString &title);

    void setCEParameter(const CCEDualString &parameter);
    const CCEDualString &getCEParameter() const { return m_parameter; }

    /// The engine's value; invalid before `initAs`.
    QVariant getValue() const;
    const std::optional<RangeMapper> &mapper() const { return m_mapper; }
    /// Goes back to the default, and emits the new value.
    void reset();

    /// Whether the user sees positions instead of the engine's values.
    void setShowPositions(bool show);
    /// The numbers that the user sees, as text and by position.
    QString visualValueToBubbleString(int position) const;
    RangeMapper shownNumbers() const;

    CInternalSlider *slider() const { return m_slider; }

    /// A control with the property "Hidden" stays hidden.
    void setVisible(bool visible) override;
    bool isControlVisible() const { return m_visible; }

    QWidget *formWidget() override { return this; }
    QByteArray serializeExclusive() override;
    void deserializeExclusive(const QByteArray &data, bool needProcessing,
                              const QString &actionText) override;

public slots:
    // Values and positions outside the range are ignored.
    void setVisualValue(int position, bool emitSignals = true);
    void setValue(const QVariant &value, bool emitSignals);
    /// Emits the present value again.
    void actualizeValue();

signals:
    void parameterChanged(CCEDualString parameter, int value);
    void parameterChanged(CCEDualString parameter, double value);
    void valueChangedManually(CCEDualString engineParameter, QString id);
    /// The user has given up typing a number. The slider is back where it was.
    void typingCancelled();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    QLabel *m_label;
    CInternalSlider *m_slider;
    CCEDualString m_parameter;
    std::optional<RangeMapper> m_mapper;
    bool m_showPositions = false;
    bool m_visible = true;
    bool m_silent = false; // while the program moves the slider
};
