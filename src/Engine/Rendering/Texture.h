#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Scene/Asset.h"

#include <span>
#include <utility>
#include <vector>

namespace Engine
{
enum class PixelFormat
{
    Rgba,  ///< four bytes, not multiplied by alpha
    Alpha, ///< one byte; drawn as white of that opacity
};

/// A picture. Its pixels live on the processor's side, row by row from the bottom up, so that pixel (0, 0) is at the
/// texture coordinates (0, 0). What changed is sent to the graphics device when it is next drawn.
/// One from a file stays packed until its pixels are asked for, since many are loaded that are never seen, and is so
/// again once the device has them.
/// It repeats on meshes, but not in overlays. The catalogue reads ".png" files as textures.
class Texture final : public Asset
{
public:
    /// Makes a clear picture.
    Texture(int width, int height, PixelFormat format = PixelFormat::Rgba);
    /// Clear, and kept by the device alone: what is set is forgotten once it is sent, and reads as clear.
    static std::unique_ptr<Texture> OnDevice(int width, int height);
    /// PNG or JPEG. Throws `std::invalid_argument` for anything else, and for a PNG that is cut off. Other damage shows
    /// when it is unpacked, and leaves the picture clear.
    static std::unique_ptr<Texture> Decode(std::string bytes);
    std::string EncodePng() const;

    int Width() const { return _width; }
    int Height() const { return _height; }
    PixelFormat GetFormat() const { return _format; }
    int BytesPerPixel() const { return _format == PixelFormat::Rgba ? 4 : 1; }
    std::span<const uint8_t> Pixels() const;

    // Each throws `std::out_of_range` for a place outside the picture.
    Color GetPixel(int x, int y) const;
    void SetPixel(int x, int y, Color color);
    /// `pixels` are `height` rows of `width` pixels without gaps, the lowest first.
    void SetPixels(int x, int y, int width, int height, std::span<const uint8_t> pixels);
    /// Keeps the pixels that still fit where they are, counted from the lower left corner.
    void Resize(int width, int height);

    /// Set before the first use. Smaller copies keep far surfaces from flickering; a decoded picture has them.
    bool HasMipmaps = false;

    struct Rows
    {
        int Begin = 0;
        int End = 0;
    };
    /// For the renderer: the rows that changed since it last asked.
    Rows TakeChangedRows() const { return std::exchange(_changed, {}); }

    struct Piece
    {
        int X = 0;
        int Y = 0;
        int Width = 0;
        int Height = 0;
        std::vector<uint8_t> Pixels;
    };
    bool IsOnDevice() const { return _isOnDevice; }
    /// For the renderer: what was set since it last asked, if only the device keeps the texture.
    std::vector<Piece> TakePieces() const { return std::exchange(_pieces, {}); }
    /// The renderer calls it when it has copied them: whoever asks again has them unpacked anew.
    void DropPixels() const;

private:
    Texture() = default;
    Texture(std::string packed, int width, int height);
    void Unpack() const;
    size_t OffsetOf(int x, int y) const;

    int _width = 0;
    int _height = 0;
    PixelFormat _format = PixelFormat::Rgba;
    /// The bytes of its file, for as long as nobody has changed a pixel.
    mutable std::string _packed;
    mutable std::vector<uint8_t> _pixels;
    mutable Rows _changed;
    bool _isOnDevice = false;
    mutable std::vector<Piece> _pieces;
};
}
