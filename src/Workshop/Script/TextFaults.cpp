/*
 * Checks the texts drawn on the screen and gives a line for each fault, with the text and the path
 * of its object. The entry function walks the draw order and hands the items that its caller wants
 * looked at to a reader, which sorts them into texts and pictures and remembers which came first.
 * Only after the last item does the reader judge, since what is drawn later may cover what came
 * before. Texts that one picture covers entirely are skipped; the others are checked for their
 * words, then for their place.
 */
#include "Workshop/Script/TextFaults.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Drawing/Ink.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Rendering/Screen.h"

#include <regex>

namespace Game
{
using namespace Engine;

namespace
{
/// Fainter than this covers nothing and is not read.
constexpr float LeastAlpha = 0.3f;
/// Keys, ids and riders' names, by where they stand.
constexpr std::string_view SameInEveryLanguage[] = {"/Key/Text", "/Fps", "/UserId", "/NickName/Name"};

/// What upright masks leave of it.
Rect Cut(const Rect& area, std::span<const ClipEdge> clip)
{
    constexpr float Upright = 0.99f;
    Vector2 min = area.Min();
    Vector2 max = area.Max();
    for (const auto& [inwards, offset, feather] : clip)
    {
        // An edge keeps the points where inwards · point + offset is not negative. Inwards (1, 0)
        // with offset -100 keeps X from 100 up, and (-1, 0) with 300 keeps X up to 300. Tilted
        // edges cut nothing here.
        if (inwards.X > Upright)
            min.X = std::max(min.X, -offset);
        if (inwards.X < -Upright)
            max.X = std::min(max.X, offset);
        if (inwards.Y > Upright)
            min.Y = std::max(min.Y, -offset);
        if (inwards.Y < -Upright)
            max.Y = std::min(max.Y, offset);
    }
    // Masks that leave nothing in common would put max before min; this makes the size zero
    // instead of negative.
    return Rect::FromMinMax(min, Max(min, max));
}

Rect AreaOf(const DrawOrder::Item& item)
{
    // Two opposite corners are enough because the reader has already turned away items that are
    // not upright.
    const Vector2 a = item.Pose.TransformPoint(item.Area.Min());
    const Vector2 b = item.Pose.TransformPoint(item.Area.Max());
    return Cut(Rect::FromMinMax(Min(a, b), Max(a, b)), item.Clip);
}

bool IsInside(const Rect& inner, const Rect& outer, float tolerance = 0)
{
    return inner.X >= outer.X - tolerance && inner.Y >= outer.Y - tolerance &&
           inner.Max().X <= outer.Max().X + tolerance && inner.Max().Y <= outer.Max().Y + tolerance;
}

class Reader
{
public:
    explicit Reader(std::string_view language) : _isKorean(language == "ko-KR") {}

    void See(const DrawOrder::Item& item)
    {
        // Both alphas count: 0.5 times 0.5 is 0.25, which is below the limit, so such a picture
        // can neither hide nor hold a text.
        if (item.Alpha * item.Graphic->GetColor().A < LeastAlpha || !item.Pose.IsUpright())
            return;
        const auto* label = dynamic_cast<const Label*>(item.Graphic);
        // The number of texts so far fixes the picture's depth: after two texts it stores 2, so it
        // lies over indices 0 and 1 but not over later ones. Items must therefore come from back
        // to front.
        if (!label)
            _pictures.push_back({&item.Graphic->GetSceneObject(), AreaOf(item), _texts.size()});
        else if (!Text::IsBlank(label->ShownText()))
        {
            const Rect ink = InkOf(*label, item.Pose);
            // A text that is masked away entirely is not kept. Ink 100 wide counts as clipped when
            // 98 of it is left, but not at 99.5.
            if (const Rect seen = Cut(ink, item.Clip); !seen.IsEmpty())
                _texts.push_back({label, seen, seen.Width < ink.Width - 1});
        }
    }

    std::vector<std::string> Faults()
    {
        for (const SeenText& text : _texts)
            if (!IsHidden(text))
            {
                CheckWords(text);
                CheckPlace(text);
            }
        // Moves the list out, so this is to be called once, after the last item.
        return std::move(_faults);
    }

private:
    struct SeenText
    {
        const Label* TheLabel;
        Rect Ink;
        bool IsClipped = false;
    };

    struct SeenPicture
    {
        const SceneObject* Object;
        Rect Area;
        /// How many texts it is drawn over.
        size_t TextsBelow;
    };

    void Add(const SeenText& text, std::string_view fault)
    {
        _faults.push_back(Format("{0}: '{1}' ({2})", fault, Text::Replace(text.TheLabel->ShownText(), "\n", "/"),
                                 text.TheLabel->GetSceneObject().Path()));
    }

    void CheckWords(const SeenText& text)
    {
        // Finds lower-case words joined by underscores, such as "shop_buy_title", but not
        // "Shop_buy", where a capital stands before the match.
        static const std::regex key("(^|[^A-Za-z_])[a-z][a-z0-9]*(_[a-z0-9]+)+");
        // Three small letters in a row make a word, so "GPS 12" passes in a Korean game while
        // "Start" does not.
        static const std::regex word("[a-z]{3}");
        const std::string shown = text.TheLabel->ShownText();
        const auto isHangul = [](char32_t letter) { return letter >= U'가' && letter <= U'힣'; };
        const bool isKorean = std::ranges::any_of(Text::Decode(shown), isHangul);
        if (std::regex_search(shown, key))
            Add(text, "key");
        if (shown.find('{') != shown.npos)
            Add(text, "gap");
        const std::string place = text.TheLabel->GetSceneObject().Path();
        const bool isTranslated =
            std::ranges::none_of(SameInEveryLanguage, [&](std::string_view end) { return place.ends_with(end); });
        // A single Hangul syllable makes a text Korean, which is a fault in any other language.
        // The reverse needs a word, as numbers and short units belong to no language.
        if (isTranslated && isKorean != _isKorean && (isKorean || std::regex_search(shown, word)))
            Add(text, "language");
        // Dots that the label's own text lacks were added in shortening it.
        if (shown.ends_with("…") && !Text::Trim(text.TheLabel->GetText()).ends_with("…"))
            Add(text, "cut");
    }

    void CheckPlace(const SeenText& text)
    {
        if (!IsInside(text.Ink, {0, 0, Screen::Size().X, Screen::Size().Y}))
            Add(text, "off the screen");
        if (text.IsClipped)
            Add(text, "clipped");
        if (const SeenPicture* holder = HolderOf(text); holder && !IsInside(text.Ink, holder->Area, 1))
            Add(text, "outside of " + holder->Object->Name());
        // Whole covering by one picture has been ruled out by the caller, so this reports texts
        // that are covered in part.
        for (const SeenPicture& picture : _pictures)
            if (picture.TextsBelow > IndexOf(text) && picture.Area.Overlaps(text.Ink) &&
                !picture.Object->IsBelow(text.TheLabel->GetSceneObject()))
                Add(text, "under " + picture.Object->Path());
        // Looks only at texts drawn later, so a pair is reported once, for the lower of the two.
        for (const SeenText& other : std::span(_texts).subspan(IndexOf(text) + 1))
            if (other.Ink.Overlaps(text.Ink) && !IsHidden(other))
                Add(text, Format("under '{0}'", other.TheLabel->ShownText()));
    }

    // Works by address: the text must be the element in the list itself, not a copy.
    size_t IndexOf(const SeenText& text) const { return &text - _texts.data(); }

    bool IsHidden(const SeenText& text) const
    {
        // One picture has to cover all of the ink; two that cover half each do not hide it.
        return std::ranges::any_of(_pictures, [&](const SeenPicture& picture) {
            return picture.TextsBelow > IndexOf(text) && IsInside(text.Ink, picture.Area);
        });
    }

    /// The nearest picture above it in the tree, such as its button; null for none.
    const SeenPicture* HolderOf(const SeenText& text) const
    {
        for (const SceneObject* object = text.TheLabel->GetSceneObject().Parent(); object; object = object->Parent())
            if (const auto picture = std::ranges::find(_pictures, object, &SeenPicture::Object);
                picture != _pictures.end())
                return &*picture;
        return nullptr;
    }

    bool _isKorean;
    std::vector<SeenText> _texts;
    std::vector<SeenPicture> _pictures;
    std::vector<std::string> _faults;
};
}

std::vector<std::string> FindTextFaults(std::string_view language,
                                        const std::function<bool(const DrawOrder::Item&)>& isLookedAt)
{
    const DrawOrder order(CanvasSpace::Screen);
    Reader reader(language);
    // Items left out here are unknown to the reader, so they cover and hold nothing either.
    for (const DrawOrder::Layer& layer : order.Layers())
        for (const DrawOrder::Item& item : layer.Items)
            if (isLookedAt(item))
                reader.See(item);
    return reader.Faults();
}
}
