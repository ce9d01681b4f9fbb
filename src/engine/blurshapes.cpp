#include "blurshapes.h"

#include "framework/luaserializer.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include <mutex>
#include <numbers>

namespace Juv {

namespace {

constexpr int kStepsPerPixel = 16;
constexpr int kRadii = int(BlurShape::kLargestRadius * kStepsPerPixel) + 1;
constexpr int kWeights = BlurShape::kStride * BlurShape::kStride;

// How far out a place is: 1 on the edge of the shape, which covers as much as the unit disc.
double distanceIn(int blades, double x, double y)
{
    const double distance = std::hypot(x, y);
    if (blades < 3 || distance == 0)
        return distance;
    const double corner = 2 * std::numbers::pi / blades;
    const double angle = std::remainder(std::atan2(x, -y) - corner / 2, corner);
    const double apothem =
        std::sqrt(std::numbers::pi / (blades * std::tan(std::numbers::pi / blades)));
    return distance * std::cos(angle) / apothem;
}

struct Loaded
{
    std::mutex mutex;
    std::map<std::string, std::shared_ptr<const BlurShape>> shapes;
};

Loaded &loaded()
{
    static Loaded s_loaded;
    return s_loaded;
}

} // namespace

BlurShape::BlurShape(int blades, double softness, double rim)
{
    m_weights.reserve(kRadii * kWeights);
    for (int step = 0; step < kRadii; ++step) {
        const double radius = std::max(0.5, double(step) / kStepsPerPixel);
        const size_t first = m_weights.size();
        double sum = 0;
        for (int y = -kReach; y <= kReach; ++y) {
            for (int x = -kReach; x <= kReach; ++x) {
                const double distance = distanceIn(blades, x / radius, y / radius);
                const double covered = std::clamp((1 - distance) * radius + 0.5, 0.0, 1.0);
                const double inner = std::min(distance, 1.0);
                const double light =
                    std::exp(-softness * 4 * inner * inner) * (1 + rim * std::pow(inner, 6));
                m_weights.push_back(static_cast<float>(covered * light));
                sum += covered * light;
            }
        }
        for (size_t i = first; i < m_weights.size(); ++i)
            m_weights[i] /= static_cast<float>(sum);
    }
}

const float *BlurShape::weights(double radius) const
{
    const int step = static_cast<int>(std::lround(radius * kStepsPerPixel));
    return &m_weights[size_t(std::clamp(step, 0, kRadii - 1)) * kWeights];
}

bool BlurShapes::load(const std::string &path)
{
    std::ifstream file(path, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    const std::unique_ptr<Value> table = LuaSerializer().Read("BlurShapes", text);
    if (!table || !table->IsDictionary())
        return false;
    Loaded &all = loaded();
    const std::lock_guard lock(all.mutex);
    all.shapes.clear();
    table->AsDictionary().Apply([&](const std::string &name, const Value &value) {
        const Dictionary &shape = value.AsDictionary();
        const auto number = [&](const char *key, double highest) {
            return std::clamp(shape.GetValueForKey(key).AsDouble(), 0.0, highest);
        };
        all.shapes[name] = std::make_shared<BlurShape>(int(number("Blades", 20)),
                                                       number("Softness", 1), number("Rim", 10));
    });
    return true;
}

std::shared_ptr<const BlurShape> BlurShapes::find(const std::string &name)
{
    Loaded &all = loaded();
    const std::lock_guard lock(all.mutex);
    std::shared_ptr<const BlurShape> &shape = all.shapes[name];
    if (!shape)
        shape = std::make_shared<BlurShape>(0, 0.0, 0.0);
    return shape;
}

} // namespace Juv
