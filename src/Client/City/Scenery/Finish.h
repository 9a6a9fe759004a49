#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/EnumDesc.h"
#include "Runtime/Game.h"

// The alpha of a vertex's colour tells shaders/Scenery how its surface is finished, in two hexadecimal digits.
namespace Game
{
/// What gives a surface its colour. It is the first hexadecimal digit of the alpha of a vertex.
enum class Coat : uint8_t
{
    Lamp = 0xb0,   ///< shines in its own colour
    Glass = 0xc0,  ///< mirrors the sky
    Accent = 0xd0, ///< takes the hue that the alpha of the visual's tint names: doors, awnings, shutters
    Paint = 0xe0,  ///< takes the visual's tint
    Plain = 0xf0,
};

/// What is painted on flat faces that are not level. It is the second hexadecimal digit of the alpha of a vertex.
enum class Pattern : uint8_t
{
    Smooth,
    Bricks,
    Ribs,
    Tiles,
    Boards,
    Stones,
    RoundStones, ///< of a tower
};
DESCRIBE_ENUM(Pattern, Smooth, Bricks, Ribs, Tiles, Boards, Stones, RoundStones)

constexpr Color Finished(Color color, Coat coat, Pattern pattern = Pattern::Smooth)
{
    return color.WithAlpha((static_cast<int>(coat) + static_cast<int>(pattern)) / 255.0f);
}
}
