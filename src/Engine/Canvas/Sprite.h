#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Canvas/Anchors.h"
#include "Engine/Scene/Asset.h"

namespace Engine
{
class Texture;

/// Lines and curves, written with the commands M, L, H, V, Q, C, A and Z of vector drawings; small letters are
/// relative.
struct VectorPath
{
    using Stored = std::string;
    /// Throws `std::invalid_argument`.
    static VectorPath FromStored(const std::string& text);
    const std::string& ToStored() const { return Source; }

    struct Contour
    {
        std::vector<Vector2> Points;
        bool IsClosed = false;
    };

    /// Curves are cut into pieces too short to be seen.
    std::vector<Contour> Contours;
    std::string Source;
};

/// One layer of a vector sprite, in units of the sprite's size from its upper left corner, y down.
struct SpriteShape
{
    RECORD(SpriteShape)

    void OnLoaded();

    /// Where contours overlap they leave a hole.
    VectorPath Path;
    /// Instead of a path: x and y of the centre, radius.
    std::optional<std::array<float, 3>> Circle;
    /// Instead of a path: x, y, width, height, corner radius.
    std::optional<std::array<float, 5>> Box;
    Engine::Color Color;
    /// The width of a line with round ends along the path; 0 fills it.
    float Stroke = 0;
    /// Takes the shape out of the layers before it.
    bool Erase = false;
};

/// A picture for images: shapes, which are drawn sharp at whatever size they are shown, or a part of a texture.
class Sprite final : public Asset
{
    OBJECT_TYPE(Sprite)

    /// In canvas units.
    Vector2 NaturalSize() const;
    /// What a mesh shows: its whole texture, or its shapes, which are painted at the first call.
    const Engine::Texture& AsTexture() const;

    std::vector<SpriteShape> Shapes;
    /// The size of the area that the shapes are drawn in.
    Vector2 Size{24, 24};

    Ref<Engine::Texture> Texture;
    /// x, y, width and height in pixels from the texture's upper left corner; none for all of it.
    std::optional<std::array<float, 4>> Region;

    /// Edges that keep their thickness when the sprite is stretched (nine-slicing).
    Insets Border;

private:
    mutable std::shared_ptr<Engine::Texture> _painted;
};
}
