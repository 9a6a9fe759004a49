#include "Engine/Canvas/Font.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Canvas/Typesetting/Typeface.h"
#include "Engine/Scene/Catalogue.h"

namespace Engine
{
DESCRIBE_TYPE(Font, Asset, FIELD(_regular), FIELD(_bold), FIELD(_ascent), FIELD(_descent));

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
    auto& known = _glyphs[isBold];
    if (const auto found = known.find(character); found != known.end())
        return found->second;

    Glyph glyph;
    for (const std::string& file : isBold && !_bold.empty() ? _bold : _regular)
    {
        Typeface* face = FaceOf(file);
        const uint32_t index = face ? face->GlyphOf(character) : 0;
        if (face && (index != 0 || !glyph.Face))
            glyph = {face, index, face->Advance(index)};
        if (index != 0)
            break;
    }
    if (!glyph.Face)
        throw AssetError("None of the files of the font " + Address() + " can be read");
    return known[character] = glyph;
}

Typeface* Font::FaceOf(const std::string& file)
{
    const auto [entry, isNew] = _faces.try_emplace(file);
    if (isNew)
    {
        entry->second = Typeface::Open(file.starts_with('/') ? file : Paths::Asset(file));
        if (!entry->second)
            LogSink::Warning("The font file " + file + " cannot be read");
    }
    return entry->second.get();
}
}
