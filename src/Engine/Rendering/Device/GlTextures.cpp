/*
 * Keeps the device's textures in step with the engine's, and makes the framebuffers that pictures
 * and shadows are drawn into. GlTextures::Bind looks up the copy, makes new storage if the size
 * differs, and then sends changed rows and pieces. It also notes the current picture, by which
 * DropUnneeded later tells what has gone unused. GlTarget and GlShadowMap make their storage anew
 * only when the shape or size asked for changes.
 */
#include "Engine/Rendering/Device/GlTextures.h"

#include "Engine/Base/Format.h"

namespace Engine
{
namespace
{
// Works on the texture bound to the active unit. The smaller filter must be set, as OpenGL's
// default wants mipmaps and a texture without them would be incomplete.
void SetSampling(GLint whenSmaller, GLint wrap)
{
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, whenSmaller);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

/// Row by row, as a whole one would take as much memory again.
void ClearBoundTexture(int width, int height)
{
    const std::vector<uint8_t> row(static_cast<size_t>(width) * 4);
    for (int y = 0; y < height; ++y)
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, y, width, 1, GL_RGBA, GL_UNSIGNED_BYTE, row.data());
}

/// Each pixel of the result is the mean of four.
std::vector<uint8_t> Halved(std::span<const uint8_t> pixels, int width, int height, int channels)
{
    // An odd last column or row is left out: 5 x 3 becomes 2 x 1, made from columns 0 to 3 and
    // rows 0 and 1.
    const int halfWidth = std::max(width / 2, 1);
    const int halfHeight = std::max(height / 2, 1);
    // Of a picture one pixel wide or high, both neighbours are the same.
    const size_t right = width > 1 ? channels : 0;
    const size_t up = height > 1 ? static_cast<size_t>(width) * channels : 0;
    std::vector<uint8_t> half(static_cast<size_t>(halfWidth) * halfHeight * channels);
    uint8_t* target = half.data();
    for (int y = 0; y < halfHeight; ++y)
    {
        const uint8_t* source = pixels.data() + 2 * y * up;
        // The 2 rounds to the nearest: 0, 0, 1, 1 gives 4 / 4 = 1. The sum is an int, so four
        // bytes cannot overflow it.
        for (int x = 0; x < halfWidth; ++x, source += 2 * right)
            for (int i = 0; i < channels; ++i)
                *target++ = (source[i] + source[i + right] + source[i + up] + source[i + right + up] + 2) / 4;
    }
    return half;
}

/// A software device could make them too, but would first finish all that it is drawing.
void SendSmallerCopies(const Texture& texture, GLint format, GLenum layout)
{
    std::vector<uint8_t> half;
    std::span<const uint8_t> pixels = texture.Pixels();
    int width = texture.Width(), height = texture.Height();
    // Goes all the way to 1 x 1, as mipmap filtering needs every level: 8 x 2 gives 4 x 1, 2 x 1
    // and 1 x 1.
    for (int level = 1; width > 1 || height > 1; ++level)
    {
        // From the second turn on `pixels` looks into `half`. Halved has finished reading before
        // the assignment replaces it, and `pixels` must then be aimed at the new one.
        half = Halved(pixels, width, height, texture.BytesPerPixel());
        pixels = half;
        width = std::max(width / 2, 1);
        height = std::max(height / 2, 1);
        glTexImage2D(GL_TEXTURE_2D, level, format, width, height, 0, layout, GL_UNSIGNED_BYTE, half.data());
    }
}

// Checks the framebuffer that is bound now. Callers note their new size only afterwards, so a
// failed one is tried again at the next Bind.
void RequireComplete(int width, int height)
{
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw std::runtime_error(Format("The graphics device cannot draw a picture of {0} x {1}", width, height));
}
}

GlTextures::GlTextures()
{
    _white.SetPixel(0, 0, Color::White);
    // Rows are packed without gaps. By default OpenGL expects each to start at a multiple of 4
    // bytes, which a one-byte picture 5 pixels wide would break.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

GLuint GlTextures::Bind(const Texture* wanted, int unit)
{
    const Texture& texture = wanted ? *wanted : _white;
    Copy& copy = _copies[texture];
    copy.LastPicture = _picture;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, copy.Name);

    const bool isAlpha = texture.GetFormat() == PixelFormat::Alpha;
    const GLenum layout = isAlpha ? GL_RED : GL_RGBA;
    const GLint format = isAlpha ? GL_R8 : GL_RGBA8;
    Texture::Rows rows = texture.TakeChangedRows();
    // A new copy is 0 x 0, so the first use comes through here like a change of size.
    if (copy.Width != texture.Width() || copy.Height != texture.Height())
    {
        copy.Width = texture.Width();
        copy.Height = texture.Height();
        copy.IsFromFile = !texture.Address().empty();
        // All rows are sent to new storage, whatever had changed. A texture that lives on the
        // device has none to send and is cleared instead, as new storage holds undefined values.
        rows = {0, texture.IsOnDevice() ? 0 : copy.Height};
        glTexImage2D(GL_TEXTURE_2D, 0, format, copy.Width, copy.Height, 0, layout, GL_UNSIGNED_BYTE, nullptr);
        SetSampling(texture.HasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR, GL_REPEAT);
        // The single channel is read as alpha, with red, green and blue at 1.
        constexpr GLint WhiteWithAlpha[] = {GL_ONE, GL_ONE, GL_ONE, GL_RED};
        if (isAlpha)
            glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, WhiteWithAlpha);
        if (texture.IsOnDevice())
            ClearBoundTexture(copy.Width, copy.Height);
    }
    if (rows.End > rows.Begin)
    {
        // With 4 bytes per pixel and a width of 64, row 10 starts at byte 2560.
        const uint8_t* first =
            &texture.Pixels()[static_cast<size_t>(rows.Begin) * copy.Width * texture.BytesPerPixel()];
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.Begin, copy.Width, rows.End - rows.Begin, layout, GL_UNSIGNED_BYTE,
                        first);
        // Needs the whole picture even if one row changed, so it must come before the pixels are
        // dropped.
        if (texture.HasMipmaps)
            SendSmallerCopies(texture, format, layout);
        texture.DropPixels();
    }
    for (const Texture::Piece& piece : texture.TakePieces())
        glTexSubImage2D(GL_TEXTURE_2D, 0, piece.X, piece.Y, piece.Width, piece.Height, layout, GL_UNSIGNED_BYTE,
                        piece.Pixels.data());
    return copy.Name;
}

void GlTextures::DropUnneeded()
{
    // Small ones would save little, and surfaces that come into sight again would make the ride stutter.
    constexpr int ManyPixels = 1 << 20;
    constexpr int PicturesKept = 300;
    ++_picture;
    // 1024 x 1024 is exactly the limit and stays; 2048 x 1024 goes once it has not been bound for
    // more than 300 pictures. Its next Bind starts from an empty copy and sends it whole.
    _copies.DropIf([&](const Copy& copy) {
        return copy.IsFromFile && copy.Width * copy.Height > ManyPixels && _picture - copy.LastPicture > PicturesKept;
    });
}

void GlTarget::Bind(Shape shape)
{
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glViewport(0, 0, shape.Width, shape.Height);
    if (_shape == shape)
        return;
    const auto attach = [&](GLuint buffer, GLenum format, GLenum place) {
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        // Zero samples ask for plain storage, without multisampling.
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, shape.Samples > 1 ? shape.Samples : 0, format, shape.Width,
                                         shape.Height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    attach(_color, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    // Deleting the old buffer also detaches it from the bound framebuffer, so a shape without
    // depth keeps none.
    _depth.reset();
    if (shape.HasDepth)
        attach(_depth.emplace(), GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    RequireComplete(shape.Width, shape.Height);
    _shape = shape;
}

void GlShadowMap::Bind(int size, int unit)
{
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glViewport(0, 0, size, size);
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, _depth);
    if (_size == size)
        return;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, size, size, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT, nullptr);
    SetSampling(GL_LINEAR, GL_CLAMP_TO_EDGE);
    // Reading the map then gives the result of comparing a depth with the stored one, not the
    // depth itself.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _depth, 0);
    // There is no colour to draw or read, and OpenGL 3.3 would call the framebuffer incomplete if
    // it were still expected.
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
    RequireComplete(size, size);
    _size = size;
}
}
