#pragma once

#include "Engine/Base/Math.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

namespace Engine
{
/// Channels of 0..1 as a screen shows them, not multiplied by alpha; white by default.
struct Color
{
    float R = 1;
    float G = 1;
    float B = 1;
    float A = 1;

    static const Color White, Black, Clear, Gray, Red, Green, Blue, Yellow, Cyan, Magenta;

    /// "#rrggbb" or "#rrggbbaa", or the same with one digit for each channel.
    static std::optional<Color> Parse(std::string_view text);
    static constexpr Color FromBytes(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255)
    {
        return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
    }
    /// All three are 0..1; the hue wraps.
    static Color FromHsv(float hue, float saturation, float value);

    /// Clamped, in the order R, G, B, A.
    std::array<uint8_t, 4> ToBytes() const;
    /// "#RRGGBB", or "#RRGGBBAA" unless it is opaque.
    std::string ToHex() const;
    constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }

    constexpr Color operator+(Color other) const { return {R + other.R, G + other.G, B + other.B, A + other.A}; }
    constexpr Color operator-(Color other) const { return {R - other.R, G - other.G, B - other.B, A - other.A}; }
    constexpr Color operator*(Color tint) const { return {R * tint.R, G * tint.G, B * tint.B, A * tint.A}; }
    /// Multiplies all four channels.
    constexpr Color operator*(float factor) const { return {R * factor, G * factor, B * factor, A * factor}; }

    bool operator==(const Color&) const = default;
};

inline constexpr Color Color::White{1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0};
inline constexpr Color Color::Clear{0, 0, 0, 0};
inline constexpr Color Color::Gray{0.5f, 0.5f, 0.5f};
inline constexpr Color Color::Red{1, 0, 0};
inline constexpr Color Color::Green{0, 1, 0};
inline constexpr Color Color::Blue{0, 0, 1};
inline constexpr Color Color::Yellow{1, 1, 0};
inline constexpr Color Color::Cyan{0, 1, 1};
inline constexpr Color Color::Magenta{1, 0, 1};

constexpr Color LerpUnclamped(Color from, Color to, float t)
{
    return from + (to - from) * t;
}
/// `t` is clamped to 0..1.
constexpr Color Lerp(Color from, Color to, float t)
{
    return LerpUnclamped(from, to, Math::Clamp01(t));
}
}
