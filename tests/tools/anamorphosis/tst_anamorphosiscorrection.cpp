#include "bridge/enginekeys.h"
#include "controls/bubblesliders.h"
#include "controls/internalslider.h"
#include "support/testsuite.h"
#include "tools/anamorphosis/anamorphosiscorrection.h"
#include "tools/common/openpanel.h"

#include <QVector3D>

#include <cmath>
#include <numbers>

using OpenAnamorphosis = OpenPanel<CAnamorphosisCorrection>;

class TestAnamorphosisCorrection : public QObject
{
    Q_OBJECT

private slots:
    void ballInTheCornerComesOutRound();
    void oneToolAtATime();
    void stepsBringToolsBack();
    void asksForHelpWithoutFocalLength();
};

// The widest by the narrowest diameter of a ball's picture.
static double ovalness(const IProcessEngine &engine, QPointF place, double focalLength)
{
    const QSizeF size = engine.originalImageSize();
    const QPointF middle(size.width() / 2, size.height() / 2);
    const QVector3D sight =
        QVector3D(place.x() - middle.x(), place.y() - middle.y(), focalLength).normalized();
    const QVector3D side = QVector3D::crossProduct(sight, {0, 1, 0}).normalized();
    const QVector3D up = QVector3D::crossProduct(sight, side);
    QList<QPointF> outline;
    for (int degrees = 0; degrees < 360; degrees += 10) {
        const float angle = degrees * std::numbers::pi_v<float> / 180;
        const QVector3D ray = sight + 0.05 * (std::cos(angle) * side + std::sin(angle) * up);
        outline << middle + QPointF(ray.x(), ray.y()) / ray.z() * focalLength;
    }
    outline = engine.convertPointsWithCE(outline, ConversionDirection::InitialToAfter);
    double narrowest = 1e9;
    double widest = 0;
    for (int i = 0; i < 18; ++i) {
        const QLineF diameter(outline[i], outline[i + 18]);
        narrowest = std::min(narrowest, diameter.length());
        widest = std::max(widest, diameter.length());
    }
    return widest / narrowest;
}

void TestAnamorphosisCorrection::ballInTheCornerComesOutRound()
{
    OpenAnamorphosis open(ExifTags{{"Exif.Photo.FocalLengthIn35mmFilm", "20"}});
    const double focalLength = std::hypot(1200, 800) * 20 / std::hypot(36, 24);
    const QPointF corner(1100, 720);
    QVERIFY(ovalness(open.engine, corner, focalLength) > 1.25);
    open.click("fisheyeTool");
    QTRY_VERIFY(open.engine.getCEParameter(CeKeys::AnamorphosisActive).AsBool());
    for (CESlider *slider : open.frame.findChildren<CESlider *>()) {
        if (slider->getCEParameter() == CeKeys::AnamorphosisRadial)
            slider->slider()->setValue(100);
    }
    QVERIFY(ovalness(open.engine, corner, focalLength) < 1.03);
}

void TestAnamorphosisCorrection::oneToolAtATime()
{
    OpenAnamorphosis open;
    QVERIFY(!open.engine.isPictureChanged());
    open.click("hvTool");
    QVERIFY(open.module->isModuleEnabled());
    QVERIFY(open.engine.getCEParameter(CeKeys::AnamorphosisType) == CeKeys::Cylindrical);
    open.click("fisheyeTool");
    QVERIFY(!open.isChecked("hvTool"));
    QVERIFY(open.engine.getCEParameter(CeKeys::AnamorphosisType) == CeKeys::Spherical);
    open.click("checkBoxEnabled");
    QVERIFY(!open.isChecked("fisheyeTool"));
    QVERIFY(!open.engine.getCEParameter(CeKeys::AnamorphosisActive).IsValid());
}

void TestAnamorphosisCorrection::stepsBringToolsBack()
{
    OpenAnamorphosis open;
    open.click("hvTool");
    open.click("hvTool");
    QVERIFY(open.module->tool().isEmpty());
    open.undo.undo();
    QVERIFY(open.isChecked("hvTool"));
    QCOMPARE(open.module->tool(), AnamorphosisActions::HorizontalVertical);
    open.undo.undo();
    QVERIFY(!open.isChecked("hvTool"));
    QVERIFY(!open.module->isModuleEnabled());
    open.undo.redo();
    QVERIFY(open.isChecked("hvTool"));
}

void TestAnamorphosisCorrection::asksForHelpWithoutFocalLength()
{
    OpenAnamorphosis open;
    auto *panel = open.control<CBaseCorrectionSettings>("AnamorphosisSettings");
    QVERIFY(!panel->isInfoWidgetIsVisible());
    open.click("fisheyeTool");
    QVERIFY(panel->infoWidgetMessage().contains("Intensity"));
    QVERIFY(panel->isInfoWidgetIsVisible());
    panel->onInfoLinkWasClicked();
    open.click("hvTool");
    QVERIFY(!panel->isInfoWidgetIsVisible());
}

TEST_CLASS(TestAnamorphosisCorrection)
#include "tst_anamorphosiscorrection.moc"
