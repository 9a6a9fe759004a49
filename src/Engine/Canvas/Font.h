#pragma once

#include "Engine/Scene/Asset.h"

namespace Engine
{
class Typeface;

/// A family of font files. A character comes from the first file that has it.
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

    /// The room of a line above and below its baseline, as fractions of the font size.
    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }

private:
    /// Opens it at the first use; null if it cannot be read.
    Typeface* FaceOf(const std::string& file);
    Glyph Find(char32_t character, const std::vector<std::string>& files);

    /// Absolute, or below the asset folders.
    std::vector<std::string> _regular;
    std::vector<std::string> _bold;
    /// For what those lack. Each is taken only if the machine has it.
    std::vector<std::string> _spare;
    /// Not taken from the files, which disagree. These put capitals in the middle of the line.
    float _ascent = 0.98f;
    float _descent = 0.26f;

    std::unordered_map<std::string, std::unique_ptr<Typeface>> _faces;
    std::array<std::unordered_map<char32_t, Glyph>, 2> _glyphs;
};
}
