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
    void DropOrphans() { _copies.DropOrphans(); }

private:
    struct Copy
    {
        GlTextureName Name;
        int Width = 0;
        int Height = 0;
    };

    Texture _white{1, 1};
    GlCache<Copy> _copies;
};

/// Colour and depth to draw into.
class GlTarget
{
public:
    /// Makes it the one drawn into, at this size and with this many samples for each pixel.
    void Bind(int width, int height, int samples);
    GLuint Name() const { return _framebuffer; }

private:
    GlFramebuffer _framebuffer;
    GlRenderbuffer _color;
    GlRenderbuffer _depth;
    std::array<int, 3> _shape{};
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
