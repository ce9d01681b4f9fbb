#include <QResource>

asm(R"(
    .section .rodata
    .balign 16
iconsBundle: .incbin ")" JUV_BUNDLES R"(/icons.rcc"
    .balign 16
filesBundle: .incbin ")" JUV_BUNDLES R"(/files.rcc"
    .previous
)");

extern const uchar iconsBundle[];
extern const uchar filesBundle[];

// Their paths resolve before `main` runs.
[[maybe_unused]] static const bool s_registered =
    QResource::registerResource(iconsBundle) && QResource::registerResource(filesBundle);
