/*
 * Converts colors between float channels, hex text and hue. ToHex goes through ToBytes, which
 * clamps and rounds, so reading its text back with Parse gives the color to the nearest 1/255.
 */
#include "Engine/Base/Color.h"

#include <charconv>

namespace Engine
{
std::optional<Color> Color::Parse(std::string_view text)
{
    if (!text.starts_with('#'))
        return std::nullopt;
    text.remove_prefix(1);
    // "#12345" counts as two digits a channel and then fails the length check.
    const size_t digits = text.size() <= 4 ? 1 : 2;
    if (text.size() != 3 * digits && text.size() != 4 * digits)
        return std::nullopt;

    uint8_t bytes[4] = {0, 0, 0, 255};
    for (size_t channel = 0; channel * digits < text.size(); ++channel)
    {
        const char* first = text.data() + channel * digits;
        if (std::from_chars(first, first + digits, bytes[channel], 16).ptr != first + digits)
            return std::nullopt;
        // Doubles the digit: F becomes 0xFF, 8 becomes 0x88.
        if (digits == 1)
            bytes[channel] *= 0x11;
    }
    return FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
}

Color Color::FromHsv(float hue, float saturation, float value)
{
    const auto channel = [&](float peakHue) {
        // A channel is full within 60 degrees of its peak and lowest from 120 on. Hue 30 at full
        // saturation and value gives red 1, green 0.5, blue 0.
        const float sixthsAway = std::abs(Math::DeltaAngle(peakHue, hue * 360)) / 60;
        return value * (1 - saturation * Math::Clamp01(sixthsAway - 1));
    };
    return {channel(0), channel(120), channel(240)};
}

std::array<uint8_t, 4> Color::ToBytes() const
{
    const auto byte = [](float channel) {
        return static_cast<uint8_t>(Math::RoundToInt(Math::Clamp01(channel) * 255));
    };
    return {byte(R), byte(G), byte(B), byte(A)};
}

std::string Color::ToHex() const
{
    constexpr std::string_view Digits = "0123456789ABCDEF";
    std::string text = "#";
    for (const uint8_t byte : ToBytes())
        text += {Digits[byte / 16], Digits[byte % 16]};
    return text.ends_with("FF") ? text.substr(0, 7) : text;
}
}
