/*
 * Holds a picture as the packed bytes of its file, as plain pixels, or as pieces queued for a
 * picture on the device. `Decode` keeps the packed bytes, and the first call that needs pixels
 * unpacks them. Changing the pixels discards the packed bytes, because they no longer show the
 * same picture. Rows are stored from the bottom up while picture files start at the top, so
 * reading and writing a file both flip them.
 */
#include "Engine/Rendering/Texture.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Scene/AssetWriter.h"
#include "Engine/Scene/Catalogue.h"

#include <stb_image.h>
#include <stb_image_write.h>

namespace Engine
{
namespace
{
// At four bytes a pixel the largest picture takes 8192 * 8192 * 4 = 268435456 bytes, which still
// fits an int.
constexpr int LongestSide = 8192;

const Catalogue::FileFormat png(".png", [](std::string bytes) { return Texture::Decode(std::move(bytes)); });
const Catalogue::FileFormat jpg(".jpg", [](std::string bytes) { return Texture::Decode(std::move(bytes)); });
const AssetWriter::FileFormat pngWriter(".png", [](const Asset& asset) {
    const auto* texture = dynamic_cast<const Texture*>(&asset);
    return texture ? std::optional(texture->EncodePng()) : std::nullopt;
});

void CheckSize(int width, int height)
{
    if (width < 1 || height < 1 || width > LongestSide || height > LongestSide)
        throw std::invalid_argument(
            Format("expected a picture of 1 to {0} pixels a side, got {1} x {2}", LongestSide, width, height));
}

const stbi_uc* BytesOf(std::string_view file)
{
    return reinterpret_cast<const stbi_uc*>(file.data());
}
int SizeOf(std::string_view file)
{
    return static_cast<int>(file.size());
}
}

Texture::Texture(int width, int height, PixelFormat format) : _format(format)
{
    Resize(width, height);
}

Texture::Texture(std::string packed, int width, int height)
    : HasMipmaps(true), _width(width), _height(height), _packed(std::move(packed)), _changed{0, height}
{
}

// Allocates no pixels here; `SetPixels` queues its data in `_pieces` instead.
std::unique_ptr<Texture> Texture::OnDevice(int width, int height)
{
    CheckSize(width, height);
    std::unique_ptr<Texture> texture(new Texture);
    texture->_width = width;
    texture->_height = height;
    texture->_isOnDevice = true;
    return texture;
}

std::unique_ptr<Texture> Texture::Decode(std::string bytes)
{
    // The library knows more formats, whose readers are less well tried.
    const bool isPng = bytes.starts_with("\x89PNG");
    if (!isPng && !bytes.starts_with("\xFF\xD8"))
        throw std::invalid_argument("expected a PNG or JPEG picture");
    int width = 0, height = 0, channels = 0;
    // Only the header is read here, which is quick but would let a shortened file through. A PNG
    // ends with an IEND chunk, so its absence shows the cut. Other damage comes to light in
    // `Unpack`.
    if (!stbi_info_from_memory(BytesOf(bytes), SizeOf(bytes), &width, &height, &channels) ||
        (isPng && bytes.rfind("IEND") == bytes.npos))
        throw std::invalid_argument("the picture is damaged or cut off");
    CheckSize(width, height);
    return std::unique_ptr<Texture>(new Texture(std::move(bytes), width, height));
}

// Fills `_pixels` on first need and returns at once when they are there. If there is nothing
// packed, or it cannot be decoded, the pixels stay zero but have the full size, so callers can
// index them either way.
void Texture::Unpack() const
{
    if (!_pixels.empty())
        return;
    const size_t rowSize = static_cast<size_t>(_width) * BytesPerPixel();
    _pixels.resize(rowSize * _height);
    if (_packed.empty())
        return;
    int width = 0, height = 0, channels = 0;
    // The 4 asks for four channels whatever the file has, so that the rows match `rowSize`.
    const std::unique_ptr<stbi_uc, void (*)(void*)> rows(
        stbi_load_from_memory(BytesOf(_packed), SizeOf(_packed), &width, &height, &channels, 4), stbi_image_free);
    if (!rows)
    {
        // Without the packed bytes `DropPixels` keeps the blank pixels, so the failed decoding is
        // not repeated and logged again.
        _packed.clear();
        return LogSink::Error(Format("The picture {0} is damaged: {1}", Address(), stbi_failure_reason()));
    }
    // In a picture 3 rows high, row 0 of the file lands in row 2.
    for (int row = 0; row < _height; ++row)
        std::copy_n(rows.get() + row * rowSize, rowSize, &_pixels[(_height - 1 - row) * rowSize]);
}

std::span<const uint8_t> Texture::Pixels() const
{
    Unpack();
    return _pixels;
}

std::string Texture::EncodePng() const
{
    std::string bytes;
    const auto append = [](void* target, void* data, int size) {
        static_cast<std::string*>(target)->append(static_cast<const char*>(data), size);
    };
    // Starting at the top row with a negative stride makes the writer walk down through memory,
    // which flips the picture without a copy.
    const uint8_t* topRow = &Pixels()[OffsetOf(0, _height - 1)];
    if (!stbi_write_png_to_func(append, &bytes, _width, _height, BytesPerPixel(), topRow, -_width * BytesPerPixel()))
        throw std::runtime_error("The picture could not be encoded");
    return bytes;
}

Color Texture::GetPixel(int x, int y) const
{
    const uint8_t* pixel = &Pixels()[OffsetOf(x, y)];
    if (_format == PixelFormat::Alpha)
        return Color::FromBytes(255, 255, 255, *pixel);
    return Color::FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
}

void Texture::SetPixel(int x, int y, Color color)
{
    const std::array<uint8_t, 4> bytes = color.ToBytes();
    // A format of one byte takes just the last one, the alpha; four bytes take the whole colour.
    SetPixels(x, y, 1, 1, std::span(bytes).last(BytesPerPixel()));
}

void Texture::SetPixels(int x, int y, int width, int height, std::span<const uint8_t> pixels)
{
    if (width <= 0 || height <= 0)
        return;
    const size_t rowSize = static_cast<size_t>(width) * BytesPerPixel();
    // Subtracting avoids the overflow that `x + width` could have. In a picture 100 wide, a piece
    // of 30 may start at 70 at most.
    if (x > _width - width || y > _height - height || pixels.size() < rowSize * height)
        throw std::out_of_range(
            Format("{0} x {1} pixels in {2} bytes do not fit at ({3}, {4})", width, height, pixels.size(), x, y));
    if (_isOnDevice)
    {
        // The piece owns a copy, since the caller's span may be gone by the time it is used.
        _pieces.push_back({x, y, width, height, {pixels.begin(), pixels.begin() + rowSize * height}});
        return;
    }
    // Unpack first, as the pixels outside the piece must survive. The packed bytes have to go
    // afterwards, or `DropPixels` would lose the change.
    Unpack();
    _packed.clear();
    for (int row = 0; row < height; ++row)
        std::copy_n(&pixels[row * rowSize], rowSize, &_pixels[OffsetOf(x, y + row)]);
    // An end of 0 means that no row has changed yet. Writing rows 5 and 6 then gives {5, 7}, and
    // writing row 1 after that widens it to {1, 7}.
    _changed = {_changed.End > 0 ? std::min(_changed.Begin, y) : y, std::max(_changed.End, y + height)};
}

// Keeps what fits, anchored at the lower left corner, and fills new room with zeros.
void Texture::Resize(int width, int height)
{
    CheckSize(width, height);
    Unpack();
    _packed.clear();
    const size_t rowSize = static_cast<size_t>(width) * BytesPerPixel();
    std::vector<uint8_t> pixels(rowSize * height);
    for (int row = 0; row < std::min(height, _height); ++row)
        std::copy_n(&_pixels[OffsetOf(0, row)], std::min(width, _width) * BytesPerPixel(), &pixels[row * rowSize]);
    _pixels = std::move(pixels);
    _width = width;
    _height = height;
    _changed = {0, height};
    // Queued pieces were checked against the old size.
    _pieces.clear();
}

// Frees the pixels only if the packed bytes can bring them back. Spans from `Pixels` are invalid
// afterwards.
void Texture::DropPixels() const
{
    if (!_packed.empty())
        _pixels = std::vector<uint8_t>(); // an empty list in its place would only clear it, and keep the room
}

// With four bytes a pixel and a width of 10, pixel (2, 3) is at (3 * 10 + 2) * 4 = 128.
size_t Texture::OffsetOf(int x, int y) const
{
    if (x < 0 || y < 0 || x >= _width || y >= _height)
        throw std::out_of_range(Format("A picture of {0} x {1} has no pixel ({2}, {3})", _width, _height, x, y));
    return (static_cast<size_t>(y) * _width + x) * BytesPerPixel();
}
}
