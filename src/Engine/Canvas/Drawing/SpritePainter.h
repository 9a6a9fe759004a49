#pragma once

#include "Engine/Canvas/Drawing/SpriteSheet.h"
#include "Engine/Canvas/Sprite.h"

namespace Engine
{
/// The shapes of a sprite at that many pixels, with a rim of one pixel around them.
Bitmap PaintSprite(const Sprite& sprite, int width, int height);
}
