/*
 * Finds the glyph for a character by asking font files in order. `GlyphFor` tries the files of the
 * weight, then the spare ones, and keeps the answer per weight. `FaceOf` opens a file at its first
 * use and owns the face that the glyphs point to.
 */
#include "Engine/Canvas/Font.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Canvas/Typesetting/Typeface.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
DESCRIBE_TYPE(Font, Asset, FIELD(_regular), FIELD(_bold), FIELD(_spare), FIELD(_ascent), FIELD(_descent));

Font::Font() = default;
Font::~Font() = default;

Ref<Font> Font::Default()
{
    static Ref<Font> font;
    if (!font)
        font = Catalogue::Get<Font>("fonts/Default");
    return font;
}

Font::Glyph Font::GlyphFor(char32_t character, bool isBold)
{
    // Emoji are not joined here, and what would join them or colour their skin is not seen.
    constexpr char32_t Joiner = 0x200D;
    constexpr char32_t EmptySign = 0xFE0F;
    if (character == Joiner || (character >= U'\U0001F3FB' && character <= U'\U0001F3FF'))
        character = EmptySign;

    auto& known = _glyphs[isBold];
    if (const auto found = known.find(character); found != known.end())
        return found->second;

    // Without bold files, bold text takes the regular ones. A spare glyph counts only with an
    // index other than 0, so the sign for a missing character stays that of the first list.
    Glyph glyph = Find(character, isBold && !_bold.empty() ? _bold : _regular);
    if (glyph.Index == 0)
        if (const Glyph spare = Find(character, _spare); spare.Index != 0)
            glyph = spare;
    if (!glyph.Face)
        throw AssetError("None of the files of the font " + Address() + " can be read");
    return known[character] = glyph;
}

Font::Glyph Font::Find(char32_t character, const std::vector<std::string>& files)
{
    Glyph glyph;
    for (const std::string& file : files)
    {
        Typeface* face = FaceOf(file);
        const uint32_t index = face ? face->GlyphOf(character) : 0;
        // Index 0 is taken only from the first readable file, as a fallback; a later file that has
        // the character replaces it.
        if (face && (index != 0 || !glyph.Face))
            glyph = {face, index, face->Advance(index)};
        if (index != 0)
            break;
    }
    return glyph;
}

Typeface* Font::FaceOf(const std::string& file)
{
    const auto [entry, isNew] = _faces.try_emplace(file);
    if (isNew)
    {
        // A failed open stays in the map as null, so it is tried and reported once.
        entry->second = Typeface::Open(file.starts_with('/') ? file : Paths::Asset(file));
        if (!entry->second && std::ranges::count(_spare, file) == 0)
            LogSink::Warning("The font file " + file + " cannot be read");
    }
    return entry->second.get();
}
}
