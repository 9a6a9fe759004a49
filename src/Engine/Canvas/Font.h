#pragma once

#include "Engine/Scene/Asset.h"

namespace Engine
{
class Typeface;

/// A family of font files. A character comes from the first file that has it; the first file gives the line height.
class Font final : public Asset
{
    OBJECT_TYPE(Font)

    Font();
    ~Font() override;

    /// "fonts/Default"
    static Ref<Font> Default();

    struct Glyph
    {
        Typeface* Face = nullptr;
        uint32_t Index = 0;
        /// As a fraction of the font size.
        float Advance = 0;
    };

    /// The first file's sign for a missing character if none has it. Throws `AssetError` if no file can be read.
    Glyph GlyphFor(char32_t character, bool isBold);

private:
    /// Opens it at the first use; null if it cannot be read.
    Typeface* FaceOf(const std::string& file);

    /// Absolute, or below the asset folders.
    std::vector<std::string> _regular;
    std::vector<std::string> _bold;

    std::unordered_map<std::string, std::unique_ptr<Typeface>> _faces;
    std::array<std::unordered_map<char32_t, Glyph>, 2> _glyphs;
};
}
