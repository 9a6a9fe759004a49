#pragma once

#include "Engine/Base/Rect.h"
#include "Engine/Base/Vector3.h"
#include "Runtime/Game.h"

#include <string>
#include <vector>

namespace Game
{
/// The picture of a world, and the plane on which a map lays it out. The plane's unit is the metre, whatever the
/// picture's resolution; its origin is the picture's middle, the world's x runs to the right and its z up.
struct InfoMapChunks
{
    /// Has no chunks if no world with a picture is loaded.
    static InfoMapChunks OfLoadedWorld();

    Vector2 WorldToMap(Vector3 world) const { return world.XZ() - WorldRect.Center(); }
    Vector3 MapToWorld(Vector2 point) const { return Vector3::FromXZ(point + WorldRect.Center(), 0); }

    bool operator==(const InfoMapChunks&) const = default;

    /// In the world's x and z.
    Rect WorldRect;
    /// The addresses of a square of textures, row by row from the lower left.
    std::vector<std::string> NameChunks;
    /// Places along all streets. Where none are left, the sea or the hills begin.
    std::vector<Vector2> Streets;
};
}
