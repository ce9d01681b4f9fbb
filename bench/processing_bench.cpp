#include "bridge/enginedictionary.h"
#include "measure.h"
#include "photograph.h"
#include "processing/processengine.h"

#include <QApplication>
#include <QEventLoop>

// How long it takes from a change of the corrections to the picture that shows it, on 24
// megapixels; the reference is the engine's bare rendering of the same picture.

namespace {

using Correction = Juv::Dictionary (*)(int step);

Juv::Dictionary perspective(int step)
{
    return {{"KeystoningActive", true}, {"KeystoningUpDown", 20 + step % 2}};
}

Juv::Dictionary distortion(int step)
{
    return {{"DistortionActive", true},
            {"DistortionType", "Barrel"},
            {"DistortionIntensity", 0.3 + 0.1 * (step % 2)}};
}

Juv::Dictionary horizon(int step)
{
    return {{"KeystoningActive", true},
            {"KeystoningHorizonActive", true},
            {"KeystoningHorizon", 2.0 + step % 2}};
}

template <typename Signal>
void waitFor(CProcessEngine &engine, Signal signal)
{
    QEventLoop loop;
    QObject::connect(&engine, signal, &loop, &QEventLoop::quit);
    loop.exec();
}

void compareSlider(const char *name, CProcessEngine &engine, Correction correction)
{
    engine.resetAfterDictionary(true);
    Juv::Agent agent(engine.image()->image());
    Juv::Target *const target = agent.AddTarget(Juv::CorrectionMode::Preview, correction(0));

    int step = 0;
    const auto ours = [&] {
        engine.addCEDictionaryParametersFast(correction(++step));
        waitFor(engine, &CProcessEngine::loResResultImageProcessed);
    };
    const auto bare = [&] {
        constexpr unsigned kScale = 2;
        target->SetParameters(correction(step));
        Juv::Size size;
        target->ComputeScaledOutputSize(kScale, size);
        Juv::PixelData pixels(Juv::SampleType::kUInt8, Juv::SampleLayout::kBgra, size.width,
                              size.height);
        target->ComputeScaledOutputImage(pixels, kScale, nullptr);
    };
    compare(name, ours, bare, 50);
}

} // namespace

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    CeUtils::installDictionaryHooks(OTCEUtils::prepareEngineDictionary, OTCEUtils::compactPreset);

    const auto photograph = makePhotograph();
    CProcessEngine engine;
    engine.openImage(
        CJuvImageWrapper::fromBuffer(std::shared_ptr<void>(photograph, photograph->Buffer()),
                                     {photograph->Width(), photograph->Height()}, 8, {}, {}, {}),
        ApplicationMode::Standalone);
    waitFor(engine, &CProcessEngine::loResInitialImageProcessed);

    compareSlider("perspective slider", engine, perspective);
    compareSlider("distortion slider", engine, distortion);
    compareSlider("horizon slider", engine, horizon);
}
