#pragma once

#include <QHash>
#include <QProxyStyle>

namespace JUV_NAMESPACE {

/// The widget style of the suite; the style sheets draw on top of it.
class CustomJuvAppStyle : public QProxyStyle
{
    Q_OBJECT

public:
    CustomJuvAppStyle();

    /// Keeps the contents of a button in place while it is pressed. Buttons are known by their
    /// object name.
    void disableButtonShift(const QWidget *button, bool disable);
    /// A property that does the same for any named button.
    static const char *disableButtonShiftPropertyName() { return "disableButtonShiftProperty"; }

    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption *option,
                    const QWidget *widget) const override;
    int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                  QStyleHintReturn *returnData) const override;
    QPixmap standardPixmap(StandardPixmap pixmap, const QStyleOption *option,
                           const QWidget *widget) const override;

private slots:
    void onNonShiftedButtonDestroy(QObject *button);
    void onNonShiftedButtonObjectNameChanged(const QString &name);

private:
    QHash<QString, const QObject *> m_nonShiftedButtons;
};

} // namespace JUV_NAMESPACE
