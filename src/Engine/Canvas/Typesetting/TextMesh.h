#pragma once

#include "Engine/Canvas/Graphic.h"
#include "Engine/Canvas/Typesetting/TextBlock.h"

namespace Engine
{
/// One coat of paint on a text: its shadow, its rim or the letters themselves.
struct TextCoat
{
    Engine::Color Color;
    /// Whether colours of the mark-up take its place.
    bool FollowsMarkup = false;
    bool IsItalic = false;
    float Rim = 0;
    Vector2 Offset;
};

/// Each glyph is drawn for the very pixels it will cover.
void AddText(CanvasMesh& mesh, const TextBlock& block, std::span<const Markup::Style> styles,
             const Graphic::Surface& surface, Vector2 alignment, const TextCoat& coat);
}
