#pragma once

#include <QProxyStyle>

namespace JUV_NAMESPACE {

/// The widget style of the suite: metrics, hints, and the font and dark palette that the style
/// sheets build on.
class CustomJuvAppStyle : public QProxyStyle
{
    Q_OBJECT

public:
    CustomJuvAppStyle();

    /// Set to true on a button with an object name, it keeps the button's contents in place while
    /// it is pressed.
    static const char *disableButtonShiftPropertyName() { return "disableButtonShiftProperty"; }
    static void disableButtonShift(QWidget *button, bool disable);

    using QProxyStyle::polish;
    void polish(QPalette &palette) override;
    void polish(QApplication *application) override;
    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget = nullptr) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption *option = nullptr,
                    const QWidget *widget = nullptr) const override;
    int styleHint(StyleHint hint, const QStyleOption *option = nullptr,
                  const QWidget *widget = nullptr,
                  QStyleHintReturn *returnData = nullptr) const override;
    QPixmap standardPixmap(StandardPixmap pixmap, const QStyleOption *option = nullptr,
                           const QWidget *widget = nullptr) const override;
};

} // namespace JUV_NAMESPACE
