#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/RecordDesc.h"

#include <vector>

namespace Engine
{
struct GradientKey
{
    RECORD(GradientKey)

    float Time = 0;
    Color Value;

    bool operator==(const GradientKey&) const = default;
};

/// Colours over time: blended evenly between the keys, the end colours outside, white without keys.
class Gradient
{
public:
    Gradient() = default;
    /// The keys may come in any order.
    explicit Gradient(std::vector<GradientKey> keys);
    /// Goes from one colour to the other over the times 0..1.
    Gradient(Color from, Color to) : _keys{{0, from}, {1, to}} {}

    Color Evaluate(float time) const;
    const std::vector<GradientKey>& Keys() const { return _keys; }

    bool operator==(const Gradient&) const = default;

    /// In files: `[{"Time": 0, "Color": "#ffffff"}, ...]`.
    using Stored = std::vector<GradientKey>;
    Stored ToStored() const { return _keys; }
    static Gradient FromStored(const Stored& keys) { return Gradient(keys); }

private:
    std::vector<GradientKey> _keys;
};
}
