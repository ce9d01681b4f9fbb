#pragma once

#include "engine/agent.h"
#include "engine/points.h"

#include <cmath>
#include <functional>

/// A picture whose colour at each place, 0 to 1 across it, is given by a function.
inline Juv::ImagePtr
paintedPicture(Juv::Size size, const std::function<std::array<double, 3>(double, double)> &color,
               Juv::SampleType type = Juv::SampleType::kUInt8,
               Juv::SampleLayout layout = Juv::SampleLayout::kRgb)
{
    const auto pixels = std::make_shared<Juv::PixelData>(type, layout, size.width, size.height);
    const int channels = pixels->Channels();
    for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
            std::array<double, 3> rgb = color((x + 0.5) / size.width, (y + 0.5) / size.height);
            if (channels == 4)
                std::swap(rgb[0], rgb[2]);
            for (int channel = 0; channel < 3; ++channel) {
                if (type == Juv::SampleType::kUInt8)
                    pixels->Row<uint8_t>(y)[x * channels + channel] =
                        uint8_t(std::lround(rgb[channel] * 0xff));
                else
                    pixels->Row<uint16_t>(y)[x * channels + channel] =
                        uint16_t(std::lround(rgb[channel] * 0xffff));
            }
        }
    }
    return Juv::CreateImageFromPixelData(pixels);
}

/// Smooth waves and hard edges.
inline std::array<double, 3> motif(double x, double y)
{
    const double wave = 0.5 + 0.4 * std::sin(25 * x + 9 * y);
    const bool isDark = (int(12 * x) + int(8 * y)) % 2 == 1;
    return {wave, isDark ? 0.1 : 0.8, 0.3 + 0.5 * y};
}

/// The free warp that moves the nodes of an even lattice, given from 0 to 1 across the picture.
inline Juv::Dictionary warp(int nodes, const std::function<Juv::PointD(Juv::PointD)> &moved)
{
    Juv::ValueArray input;
    Juv::ValueArray output;
    for (int i = 0; i < nodes * nodes; ++i) {
        const Juv::PointD place{double(i % nodes) / (nodes - 1), double(i / nodes) / (nodes - 1)};
        const Juv::PointD result = moved(place);
        for (const double value : {place.x, place.y})
            input.Append(value);
        for (const double value : {result.x, result.y})
            output.Append(value);
    }
    return {{"GridWarpingActive", true},
            {"GridWarpingGrids", Juv::Dictionary{{"PointsPerRow", nodes},
                                                 {"PointsPerColumn", nodes},
                                                 {"InputGrid", input},
                                                 {"OutputGrid", output}}}};
}

/// One target with its own agent, and what tests ask of it.
struct Rendering
{
    Juv::ImagePtr image;
    Juv::Agent agent;
    Juv::Target *target;

    Rendering(Juv::ImagePtr picture, const Juv::Dictionary &parameters,
              Juv::CorrectionMode mode = Juv::CorrectionMode::Preview)
        : image(std::move(picture)), agent(image), target(agent.AddTarget(mode, parameters))
    {
    }

    Juv::Size size(unsigned int scale = 0) const
    {
        Juv::Size size;
        target->ComputeScaledOutputSize(scale, size);
        return size;
    }
    Juv::PixelData pixels(unsigned int scale = 0, Juv::SampleType type = Juv::SampleType::kUInt8,
                          Juv::SampleLayout layout = Juv::SampleLayout::kRgb) const
    {
        Juv::PixelData result(type, layout, size(scale).width, size(scale).height);
        if (!target->ComputeScaledOutputImage(result, scale, nullptr))
            throw std::runtime_error("not rendered");
        return result;
    }
    std::unique_ptr<Juv::ICoordConverter> converter() const
    {
        return Juv::Target::GetCoordConverterFromOutputParams(target->GetOutputParams());
    }
};
