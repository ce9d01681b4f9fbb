#include "framework/image.h"
#include "measure.h"
#include "photograph.h"

#include <filesystem>

using namespace Juv;

int main()
{
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("framework_bench_" + std::to_string(std::rand()));
    std::filesystem::create_directory(folder);
    const std::string ours = folder / "ours.jpg";
    const std::string bare = folder / "bare.jpg";

    const ImagePtr photograph = CreateImageFromPixelData(makePhotograph());
    const Dictionary options{{kImageSaveOptionJPEGQuality, kQuality}};
    compare(
        "save a JPEG of 24 megapixels",
        [&] {
            std::filesystem::remove(ours); // replacing it would count the flush to the disk
            photograph->SaveDeduceFormat(ours, options, photograph->GetMetadata(), nullptr);
        },
        [&] { encodeBarely(*photograph->Pixels(), bare); });
    compare(
        "load a JPEG of 24 megapixels", [&] { LoadFullImage(ours, {}, nullptr); },
        [&] { decodeBarely(ours); });
    compare(
        "load it for a thumbnail",
        [&] {
            LoadFullImage(ours, {{kImageLoadOptionLongerSide, 700}}, nullptr);
        },
        [&] { decodeBarely(ours); });
    std::filesystem::remove_all(folder);
}
