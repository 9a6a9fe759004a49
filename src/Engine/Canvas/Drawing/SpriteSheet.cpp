/*
 * Packs pictures into one texture on shelves and finds them again by key. FindOrAdd() draws only
 * what is missing. When no room is left, the sheet is marked as full and the entry stays empty,
 * which is remembered too until the sheet is cleared. Each clearing raises the edition, by which a
 * kept entry can be told to be out of date.
 */
#include "Engine/Canvas/Drawing/SpriteSheet.h"

#include "Engine/Base/Loop.h"

namespace Engine
{
namespace
{
constexpr int LongestSide = 4096;
constexpr int ShelfStep = 8;
/// The white block at the texture coordinates (0, 0).
constexpr int WhiteSide = 2;

std::unique_ptr<SpriteSheet> shared;
const LoopHook resetHook(Phase::EndSystems, [] { shared.reset(); });
}

Bitmap::Bitmap(int width, int height)
    : Width(width), Height(height), Pixels(static_cast<size_t>(width) * height * 4, 255)
{
    for (size_t alpha = 3; alpha < Pixels.size(); alpha += 4)
        Pixels[alpha] = 0;
}

size_t SpriteSheet::KeyHash::operator()(const Key& key) const
{
    constexpr size_t Mixer = 1000003;
    size_t hash = key.Maker.Slot;
    for (const int number : key.Variant)
        hash = hash * Mixer + static_cast<size_t>(number);
    return hash;
}

SpriteSheet& SpriteSheet::Shared()
{
    if (!shared)
        shared.reset(new SpriteSheet);
    return *shared;
}

SpriteSheet::Entry SpriteSheet::FindOrAdd(const Key& key, const std::function<Bitmap()>& draw)
{
    if (const auto found = _entries.find(key); found != _entries.end())
        return found->second;
    return _entries[key] = Add(draw());
}

// The shorter side doubles, or the height if both are equal: 256 by 256 becomes 256 by 512, then
// 512 by 512.
void SpriteSheet::StartOver(bool grows)
{
    // The other side first, as a sheet of four times the size would often be half empty.
    if (int& side = _height > _width ? _width : _height; grows && side < LongestSide)
        side *= 2;
    Clear();
}

void SpriteSheet::Clear()
{
    _texture = Texture::OnDevice(_width, _height);
    _texture->SetPixels(0, 0, WhiteSide, WhiteSide, std::vector<uint8_t>(WhiteSide * WhiteSide * 4, 255));
    _entries.clear();
    _shelves.clear();
    _usedHeight = WhiteSide + 1;
    _isFull = false;
    ++_edition;
}

SpriteSheet::Entry SpriteSheet::Add(const Bitmap& bitmap)
{
    if (bitmap.Pixels.empty())
        return {};
    // Heights round up to a multiple of 8, so pictures of 13 and 16 rows share a shelf.
    const int shelfHeight = (bitmap.Height + ShelfStep - 1) / ShelfStep * ShelfStep;
    auto shelf = _shelves.find(shelfHeight);
    if (shelf == _shelves.end() || shelf->second.UsedWidth + bitmap.Width > _width)
    {
        if (_usedHeight + shelfHeight > _height || bitmap.Width > _width)
        {
            _isFull = true;
            return {};
        }
        // Only one shelf per height is open. A full one loses its place here, but its pictures
        // stay in the texture.
        shelf = _shelves.insert_or_assign(shelfHeight, Shelf{.Y = _usedHeight}).first;
        _usedHeight += shelfHeight;
    }

    const int x = shelf->second.UsedWidth;
    const int y = shelf->second.Y;
    shelf->second.UsedWidth += bitmap.Width;
    _texture->SetPixels(x, y, bitmap.Width, bitmap.Height, bitmap.Pixels);

    const Vector2 corner{static_cast<float>(x), static_cast<float>(y)};
    const Vector2 size{static_cast<float>(bitmap.Width), static_cast<float>(bitmap.Height)};
    // Texture coordinates are fractions of the whole, so they hold only for the sheet's present
    // size.
    const Vector2 pixel{1.0f / _width, 1.0f / _height};
    return {Rect::FromMinSize(bitmap.Offset, size), Rect::FromMinSize(Scale(corner, pixel), Scale(size, pixel))};
}
}
