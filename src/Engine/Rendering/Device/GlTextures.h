#pragma once

#include "Engine/Rendering/Device/GlObject.h"
#include "Engine/Rendering/Texture.h"

namespace Engine
{
/// The device's copies of all textures.
class GlTextures
{
public:
    GlTextures();

    /// Sends what changed, binds the texture to a unit, and gives its name. Null is plain white.
    GLuint Bind(const Texture* texture, int unit);
    /// Once for each picture: drops the copies of textures that have ended, and of big ones that are no longer shown.
    void DropUnneeded();

private:
    struct Copy
    {
        GlTextureName Name;
        int Width = 0;
        int Height = 0;
        /// Whether it can be sent again. What a camera has drawn is only here.
        bool IsFromFile = false;
        int LastPicture = 0;
    };

    Texture _white{1, 1};
    GlCache<Copy> _copies;
    int _picture = 0;
};

/// Colour and depth to draw into.
class GlTarget
{
public:
    struct Shape
    {
        int Width = 0;
        int Height = 0;
        /// For each pixel.
        int Samples = 1;
        bool HasDepth = true;

        bool operator==(const Shape&) const = default;
    };

    /// Makes it the one drawn into.
    void Bind(Shape shape);
    const Shape& GetShape() const { return _shape; }
    GLuint Name() const { return _framebuffer; }

private:
    GlFramebuffer _framebuffer;
    GlRenderbuffer _color;
    std::optional<GlRenderbuffer> _depth;
    Shape _shape;
};

/// Depth as the sun sees it.
class GlShadowMap
{
public:
    /// Makes it the one drawn into, and binds it to a unit for those who read it afterwards.
    void Bind(int size, int unit);

private:
    GlFramebuffer _framebuffer;
    GlTextureName _depth;
    int _size = 0;
};
}
