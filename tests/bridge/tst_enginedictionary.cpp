#include "bridge/enginedictionary.h"
#include "bridge/enginekeys.h"
#include "bridge/keystoningpoints.h"
#include "support/testsuite.h"

#include <QTest>

using Juv::Dictionary;
using Juv::Value;
using Category = ImageCategory;
using Flag = ProcessingFlag;

class TestEngineDictionary : public QObject
{
    Q_OBJECT

private slots:
    void presetsForPictures_data();
    void presetsForPictures();
    void optionsOfCorrections_data();
    void optionsOfCorrections();
    void onlyTheUsersOwnRemains_data();
    void onlyTheUsersOwnRemains();
    void flagsFromMetadata();
    void dictionariesPassUnchangedWithoutHooks();
};

namespace {

struct Kind
{
    const char *name;
    Category category;
    ProcessingFlags flags;
};

const Kind kKinds[] = {
    {"other", Category::Other, Flag::CalibratedSource | Flag::NightScene},
    {"camera", Category::Camera, Flag::CalibratedSource},
    {"raw landscape", Category::Raw,
     Flag::CalibratedSource | Flag::RawCategory | Flag::LandscapeProgram},
    {"raw at night", Category::Raw,
     Flag::CalibratedSource | Flag::RawCategory | Flag::PortraitProgram | Flag::NightScene},
    {"own raw", Category::OwnRaw, Flag::KeepBlur},
};

QByteArray text(const Dictionary &dictionary)
{
    return QByteArray::fromStdString(dictionary.StringRepr());
}

} // namespace

void TestEngineDictionary::presetsForPictures_data()
{
    QTest::addColumn<int>("kind");
    QTest::addColumn<Dictionary>("expected");

    QTest::newRow("other") << 0 << Dictionary{{"NoiseActive", Value()}, {"LightingMode", Value()}};
    QTest::newRow("camera") << 1
                            << Dictionary{{"NoiseRemovalMethod", "standard"},
                                          {"NoiseLuminanceAuto", true},
                                          {"LightingMode", "V3Custom"},
                                          {"BlurIntensity", 0.0}};
    QTest::newRow("raw landscape") << 2
                                   << Dictionary{{"NoiseRemovalMethod", "ultra"},
                                                 {"NoiseLuminanceAuto", true},
                                                 {"TNRActive", true},
                                                 {"EISActive", true},
                                                 {"BlurIntensity", 1.0},
                                                 {"LightingMode", "V3Slight"},
                                                 {"LightingV2LocalContrastAmount", 18},
                                                 {"DehazingValue", 15}};
    QTest::newRow("raw at night") << 3
                                  << Dictionary{{"NoiseLuminance", 60},
                                                {"BlurIntensity", 0.5},
                                                {"LightingV3Shadows", -15.0},
                                                {"LightingV2LocalContrastAmount", 0}};
}

void TestEngineDictionary::presetsForPictures()
{
    QFETCH(int, kind);
    QFETCH(Dictionary, expected);
    const auto &[name, category, flags] = kKinds[kind];
    const Dictionary prepared = OTCEUtils::prepareEngineDictionary({}, category, flags);
    Dictionary both = prepared;
    both.AddEntriesFromDictionary(expected);
    QCOMPARE(text(both), text(prepared));
    QCOMPARE(prepared.GetValueForKey("DehazingValue").IsValid(), kind == 2);
    QCOMPARE(prepared.GetValueForKey("HLRActive").IsValid(), kind != 0);
}

void TestEngineDictionary::optionsOfCorrections_data()
{
    QTest::addColumn<Dictionary>("input");
    QTest::addColumn<Dictionary>("added");

    QTest::newRow("perspective") << Dictionary{{"KeystoningActive", true}}
                                 << Dictionary{{"KeystoningKeepCenter", true},
                                               {"KeystoningScale", 100},
                                               {"CropAuto", true},
                                               {"CropRatio", -1},
                                               {"KeystoningBlendingIntensity", 100.0}};
    QTest::newRow("perspective with a crop of its own")
        << Dictionary{{"KeystoningActive", true}, {"CropAuto", false}, {"CropRatio", 1.5}}
        << Dictionary{{"KeystoningKeepCenter", true},
                      {"KeystoningScale", 100},
                      {"KeystoningBlendingIntensity", 100.0}};
    QTest::newRow("distortion") << Dictionary{{"DistortionActive", true}}
                                << Dictionary{{"DistortionAnamorphosisKeepEntireImage", true},
                                              {"DistortionKeepRatio", false}};
    QTest::newRow("cylindrical anamorphosis")
        << Dictionary{{"AnamorphosisActive", true}, {"AnamorphosisType", "Cylindrical"}}
        << Dictionary{{"DistortionAnamorphosisKeepEntireImage", false},
                      {"DistortionKeepRatio", false}};
}

void TestEngineDictionary::optionsOfCorrections()
{
    QFETCH(Dictionary, input);
    QFETCH(Dictionary, added);
    Dictionary expected = input;
    expected.AddEntriesFromDictionary(added);
    expected.SetValueForKey("HistogramActive", false);
    QCOMPARE(text(OTCEUtils::prepareEngineDictionary(input, Category::Other, {})), text(expected));
}

void TestEngineDictionary::onlyTheUsersOwnRemains_data()
{
    QTest::addColumn<Dictionary>("user");
    QTest::addColumn<Dictionary>("own");

    const Dictionary nothing;
    const Juv::ValueArray lines{0.1, 0.1, 0.2, 0.9, 0.8, 0.9, 0.9, 0.1};
    const Juv::ValueArray crop{0.1, 0.1, 0.5, 0.5};
    const Value defaultLines = CeUtils::defaultKeystoningPoints().fourPoints;

    QTest::newRow("nothing") << nothing << nothing;
    QTest::newRow("perspective by lines")
        << Dictionary{{"KeystoningActive", true},
                      {"KeystoningMode", "Rectangle"},
                      {"KeystoningPoints", lines},
                      {"KeystoningUpDown", 0}}
        << Dictionary{{"KeystoningMode", "Rectangle"}, {"KeystoningPoints", lines}};
    QTest::newRow("lines as they start") << Dictionary{{"KeystoningActive", true},
                                                       {"KeystoningMode", "Rectangle"},
                                                       {"KeystoningPoints", defaultLines},
                                                       {"KeystoningHorizonBase", 2.5}}
                                         << nothing;
    QTest::newRow("automatic perspective")
        << Dictionary{{"KeystoningActive", true},
                      {"KeystoningMode", "Auto"},
                      {"KeystoningAutoMode", "Vertical"}}
        << Dictionary{{"KeystoningMode", "Auto"}, {"KeystoningAutoMode", "Vertical"}};
    QTest::newRow("perspective switched off") << Dictionary{{"KeystoningActive", false},
                                                            {"KeystoningMode", "Rectangle"},
                                                            {"KeystoningPoints", lines},
                                                            {"KeystoningHorizonBase", 2.5}}
                                              << nothing;
    QTest::newRow("horizon alone")
        << Dictionary{{"KeystoningHorizonActive", true}, {"KeystoningHorizon", 2.5}}
        << Dictionary{{"KeystoningHorizon", 2.5}};
    QTest::newRow("distortion") << Dictionary{{"DistortionActive", true},
                                              {"DistortionType", "Barrel"},
                                              {"DistortionIntensity", 30}}
                                << Dictionary{{"DistortionType", "Barrel"},
                                              {"DistortionIntensity", 30}};
    QTest::newRow("crop") << Dictionary{{"CropActive", true},
                                        {"CropAuto", false},
                                        {"CropRect", crop}}
                          << Dictionary{{"CropAuto", false}, {"CropRect", crop}};
    QTest::newRow("crop overruled by perspective")
        << Dictionary{{"KeystoningActive", true}, {"CropActive", true}, {"CropRect", crop}}
        << nothing;
    QTest::newRow("whole picture") << Dictionary{{"CropActive", true},
                                                 {"CropAuto", false},
                                                 {"CropRect", Juv::ValueArray{0, 0, 1, 1}}}
                                   << nothing;
    QTest::newRow("miniature effect")
        << Dictionary{{"TiltShiftActive", true},
                      {"TiltShiftBlurShapeID", ""},
                      {"TiltShiftGradient1", Dictionary{{"BlurRadius", 5}}}}
        << Dictionary{{"TiltShiftGradient1", Dictionary{{"BlurRadius", 5}}}};
}

void TestEngineDictionary::onlyTheUsersOwnRemains()
{
    QFETCH(Dictionary, user);
    QFETCH(Dictionary, own);
    for (const auto &[name, category, flags] : kKinds) {
        Dictionary rendered = OTCEUtils::prepareEngineDictionary(user, category, flags);
        QCOMPARE(text(OTCEUtils::prepareEngineDictionary(rendered, category, flags)),
                 text(rendered));
        rendered.SetValueForKey("DisplayICCProfile", "Custom");
        rendered.SetValueForKey("DisplayICCProfilePath", "/screen.icc");
        rendered.SetValueForKey("EngineUseCPU", true);
        if (user.GetValueForKey("KeystoningMode") == "Auto")
            rendered.SetValueForKey("KeystoningPoints", Juv::ValueArray{0.1, 0.2, 0.3, 0.4});

        QCOMPARE(text(OTCEUtils::compactPreset(user, category, flags)), text(own));
        QCOMPARE(text(OTCEUtils::compactPreset(rendered, category, flags)), text(own));
    }
}

void TestEngineDictionary::flagsFromMetadata()
{
    const auto flagsOf = [](int program, int scene) {
        Juv::Exif exif;
        exif.SetValue(Juv::Exif::kMetaDataExposureProgramKey, program);
        exif.SetValue(Juv::Exif::kMetaDataExifSceneCaptureTypeKey, scene);
        return CeUtils::processingFlags(Juv::Metadata::CreateMetadata_Legacy(exif),
                                        Juv::FileFormat::kJpeg, Category::Camera);
    };
    QCOMPARE(flagsOf(8, 3), Flag::LandscapeProgram | Flag::NightScene);
    QCOMPARE(flagsOf(1, 1), Flag::ManualExposure | Flag::LandscapeScene);
    QCOMPARE(flagsOf(0, 0), ProcessingFlags());
    QCOMPARE(flagsOf(9, 4), ProcessingFlags());

    QCOMPARE(CeUtils::processingFlags(nullptr, Juv::FileFormat::kNone, Category::Raw),
             Flag::NonEditableSource | Flag::RawCategory);
}

void TestEngineDictionary::dictionariesPassUnchangedWithoutHooks()
{
    const Dictionary input{{"DistortionActive", true}};
    QCOMPARE(text(CeUtils::preprocessDictionary(input, Category::Raw, {})), text(input));
    CeUtils::installDictionaryHooks(OTCEUtils::prepareEngineDictionary, OTCEUtils::compactPreset);
    const Dictionary prepared = CeUtils::preprocessDictionary(input, Category::Raw, {});
    const Dictionary compact = CeUtils::compactDictionary(prepared, Category::Raw, {});
    CeUtils::installDictionaryHooks(nullptr, nullptr);
    QVERIFY(prepared.Count() > input.Count());
    QCOMPARE(text(compact), text({}));
}

TEST_CLASS(TestEngineDictionary)
#include "tst_enginedictionary.moc"
