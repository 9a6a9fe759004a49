#pragma once

#include "Engine/Base/Rect.h"
#include "Engine/Rendering/Texture.h"

#include <map>

namespace Engine
{
/// Pixels on their way into the sheet: four bytes each, the lowest row first.
struct Bitmap
{
    /// Transparent white, so that smoothing at the edge of what is drawn mixes in no dark colour.
    Bitmap(int width, int height);
    uint8_t* At(int x, int y) { return &Pixels[(static_cast<size_t>(y) * Width + x) * 4]; }

    int Width;
    int Height;
    std::vector<uint8_t> Pixels;
    /// Where its lower left corner lies, from the point it is drawn at.
    Vector2 Offset;
};

/// The one texture that glyphs and vector sprites are drawn into at the size they are shown, so that a whole
/// interface is one draw call. Nothing leaves it until it is full; then it starts over.
class SpriteSheet
{
public:
    /// Who made the picture, and the numbers by which that maker tells its pictures apart.
    struct Key
    {
        ObjectId Maker;
        std::array<int, 4> Variant{};

        bool operator==(const Key&) const = default;
    };

    struct Entry
    {
        /// In pixels from the point it is drawn at; empty if there was no room.
        Rect Box;
        Rect Uv;
    };

    static SpriteSheet& Shared();

    Entry FindOrAdd(const Key& key, const std::function<Bitmap()>& draw);
    const Texture& GetTexture() const { return *_texture; }
    /// Meshes that were built in another edition point at the wrong pixels.
    int Edition() const { return _edition; }
    /// Whether something found no room.
    bool IsFull() const { return _isFull; }
    /// Empties it, and doubles it if it is asked to and still can.
    void StartOver(bool grows);

private:
    struct KeyHash
    {
        size_t operator()(const Key& key) const;
    };

    /// A row of pictures of about one height.
    struct Shelf
    {
        int Y = 0;
        int UsedWidth = 0;
    };

    SpriteSheet() { Clear(); }
    void Clear();
    Entry Add(const Bitmap& bitmap);

    std::unique_ptr<Texture> _texture;
    std::unordered_map<Key, Entry, KeyHash> _entries;
    /// The one that is being filled, for each height.
    std::map<int, Shelf> _shelves;
    int _width = 1024;
    int _height = 1024;
    int _usedHeight = 0;
    int _edition = 0;
    bool _isFull = false;
};
}
