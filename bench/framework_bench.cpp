#include "framework/image.h"
#include "measure.h"
#include "photograph.h"

using namespace Juv;

int main()
{
    const TemporaryFolder folder;
    const std::string ours = folder.path / "ours.jpg";
    const std::string bare = folder.path / "bare.jpg";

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
}
