/*
 * Holds helpers for height patches and float pictures: it keeps a patch inside the grid, builds
 * and packs pictures, and writes them as uncompressed OpenEXR. EncodeExr joins a header made of
 * attributes, a table of line positions and the pixel lines, all built from raw bytes by BytesOf.
 */
#include "CityGenerator/Terrain/HeightMapTools.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Runtime/Log.h"

#include <bit>

namespace Game::CityGenerator::HeightMapTools
{
namespace
{
constexpr const char* NotSupported = "Not supported for several terrains";

// The type of each argument decides how many bytes are written: 4 for an int, 1 for a char, 8 for
// a uint64_t. EXR is little-endian, hence the assertion.
template <class... Numbers>
std::string BytesOf(Numbers... numbers)
{
    static_assert(std::endian::native == std::endian::little);
    return (std::string(reinterpret_cast<const char*>(&numbers), sizeof(numbers)) + ...);
}

std::string Attribute(const std::string& name, const std::string& type, const std::string& value)
{
    // The zeros are added as characters, since a string literal "\0" would add nothing.
    return name + '\0' + type + '\0' + BytesOf(static_cast<int32_t>(value.size())) + value;
}

/// The format wants them in the order of their names.
constexpr std::pair<char, float Color::*> Channels[] = {
    {'A', &Color::A}, {'B', &Color::B}, {'G', &Color::G}, {'R', &Color::R}};

std::string ExrHeader(int width, int height)
{
    constexpr int32_t Magic = 20000630, Version = 2, FloatPixels = 2;
    std::string channels;
    for (const auto& channel : Channels)
        channels += BytesOf(channel.first, '\0', FloatPixels, 0, 1, 1);
    // Both corners are inclusive, so a width of 256 ends at 255.
    const std::string window = BytesOf(0, 0, width - 1, height - 1);
    return BytesOf(Magic, Version) + Attribute("channels", "chlist", channels + '\0') +
           Attribute("compression", "compression", BytesOf('\0')) + Attribute("dataWindow", "box2i", window) +
           Attribute("displayWindow", "box2i", window) + Attribute("lineOrder", "lineOrder", BytesOf('\0')) +
           Attribute("pixelAspectRatio", "float", BytesOf(1.0f)) +
           Attribute("screenWindowCenter", "v2f", BytesOf(0.0f, 0.0f)) +
           Attribute("screenWindowWidth", "float", BytesOf(1.0f)) + '\0';
}
}

int CorrectHeightsOffset(int offset, int length, int resolution)
{
    // With length 15 of 500, offset -7 becomes 0 and 490 becomes 485. `length` must not exceed
    // `resolution`.
    return Math::Clamp(offset, 0, resolution - length);
}

FloatPicture TextureFromColourMap(std::vector<Color> colours, int width, int height)
{
    // Negative sizes are tested first, as -2 by -3 would match 6 colours. The 64-bit product
    // cannot overflow.
    if (width < 0 || height < 0 || std::ssize(colours) != int64_t{width} * height)
        throw std::invalid_argument(Format("expected {0} by {1} colours, got {2}", width, height, colours.size()));
    FloatPicture picture(width, height);
    picture.Values = std::move(colours);
    return picture;
}

// Fills rows from left to right, each as deep as its tallest picture. At resolution 100, widths of
// 60 and 40 share a row, and a third picture starts the next one.
FloatPicture CombineTextures(std::span<const FloatPicture> pictures, int resolution)
{
    FloatPicture all(resolution, resolution, Color::Clear);
    int x = 0, z = 0, nextRow = 0;
    for (const FloatPicture& picture : pictures)
    {
        if (x + picture.Width > resolution)
        {
            x = 0;
            z = nextRow;
        }
        SetBlock(all, x, z, picture);
        x += picture.Width;
        nextRow = std::max(nextRow, z + picture.Height);
    }
    return all;
}

std::string EncodeExr(const FloatPicture& picture)
{
    const std::string header = ExrHeader(picture.Width, picture.Height);
    // Positions count from the start of the file, so the table's own 8 bytes per line are
    // included.
    const uint64_t firstLine = header.size() + sizeof(uint64_t) * picture.Height;
    std::string offsets, lines;
    for (int line = 0; line < picture.Height; ++line)
    {
        offsets += BytesOf(firstLine + lines.size());
        lines += BytesOf(line, static_cast<int32_t>(picture.Width * sizeof(Color)));
        for (const auto& channel : Channels)
            for (int x = 0; x < picture.Width; ++x)
                lines += BytesOf(picture.At(x, picture.Height - 1 - line).*channel.second);
    }
    return header + offsets + lines;
}

void SaveTextureAsPNG(const FloatPicture& picture, const std::string& fullPath)
{
    // The bytes are EXR whatever extension the path has.
    Files::Write(fullPath, EncodeExr(picture));
}

FloatPicture GetColorsFromArray(const FloatPicture& picture, int x, int z, int width, int height)
{
    Log::Info(Format("GetColorsFromArray, X Index: {0} Y Index: {1} Width: {2} Height: {3}", x, z, width, height));
    return GetBlock(picture, x, z, width, height);
}

std::optional<FloatPicture> TextureFromHeightMap(const TerrainBlock<float>&)
{
    Log::Info(NotSupported);
    return std::nullopt;
}

void ApplyHeightmap(const FloatPicture&)
{
    Log::Info(NotSupported);
}

void BlendMesh(const MeshData&, Vector3, const WholeMapBlend&, bool)
{
    Log::Info(NotSupported);
}

void BlendPoly(std::span<const Vector3>, const WholeMapBlend&)
{
    Log::Info(NotSupported);
}

void BlendRoad(const MeshData&, float, const WholeMapBlend&)
{
    Log::Info(NotSupported);
}

void ThreadedBlending(const TerrainGrid&, const TerrainBlock<float>&, std::span<const MeshData>)
{
    Log::Info("Starting ThreadedBlending");
}
}
