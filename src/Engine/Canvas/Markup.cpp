/*
 * Turns text with tags into a flat list of characters, each with an index into a list of styles.
 * `Parser` walks the text once, tries a tag at each "<", and takes whatever is not a tag as
 * characters. Styles are only appended: the last one is in force, and earlier ones stay as they
 * are for the characters that point to them. `Plain` gives the same structure without looking for
 * tags, so both kinds of text can be set in the same way.
 */
#include "Engine/Canvas/Markup.h"

#include "Engine/Base/Text.h"

#include <algorithm>

namespace Engine::Markup
{
namespace
{
/// Deeper tags are shown as text, which bounds the work for any input.
constexpr size_t DeepestNesting = 32;

constexpr std::pair<std::string_view, bool Style::*> Switches[] = {
    {"b", &Style::IsBold}, {"i", &Style::IsItalic}, {"u", &Style::IsUnderlined}, {"nobr", &Style::IsUnbreakable}};

constexpr std::pair<std::string_view, Color> NamedColors[] = {
    {"white", Color::White}, {"black", Color::Black}, {"grey", Color::Gray},     {"red", Color::Red},
    {"green", Color::Green}, {"blue", Color::Blue},   {"yellow", Color::Yellow}, {"orange", {1, 0.5f, 0}}};

struct Tag
{
    // Both are views into the parsed text, which must stay alive while the parser runs. The
    // finished styles copy the link's id and do not depend on it.
    std::string_view Name;
    std::string_view Value;
};

Tag Split(std::string_view inside)
{
    // Only the first "=" divides, so a value may contain more of them.
    const size_t equals = inside.find('=');
    if (equals == inside.npos)
        return {inside};
    std::string_view value = inside.substr(equals + 1);
    // At least two characters, or a single quotation mark would count as both the opening and the
    // closing one.
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);
    return {inside.substr(0, equals), value};
}

bool ApplySize(std::string_view value, Style& style)
{
    const bool isShare = value.ends_with('%');
    const std::optional<float> number = Text::ParseFloat(value.substr(0, value.size() - isShare));
    if (!number)
        return false;
    const bool isRelative = value.starts_with('+') || value.starts_with('-');
    // "60%" gives a factor of 0.6, "+4" a factor of 1 with an offset of 4, and "36" a factor of 0
    // with an offset of 36. Both fields are overwritten, so a nested size replaces the outer one
    // and refers to the label's size.
    style.SizeFactor = isShare ? *number / 100 : isRelative ? 1 : 0;
    style.SizeOffset = isShare ? 0 : *number;
    return true;
}

bool ApplyColor(std::string_view value, Style& style)
{
    style.Color = Color::Parse(value);
    for (const auto& [name, color] : NamedColors)
        if (name == value)
            style.Color = color;
    return style.Color.has_value();
}

/// False if it is no tag that opens a style.
bool Apply(const Tag& tag, Style& style)
{
    // A switch takes no value: "<b=1>" is shown as text.
    for (const auto& [name, flag] : Switches)
        if (tag.Name == name && tag.Value.empty())
            return style.*flag = true;
    if (tag.Name == "size")
        return ApplySize(tag.Value, style);
    if (tag.Name == "color")
        return ApplyColor(tag.Value, style);
    if (tag.Name != "link" || tag.Value.empty())
        return false;
    style.Link = tag.Value;
    return true;
}

class Parser
{
public:
    StyledText Run(std::string_view text)
    {
        while (!text.empty())
        {
            // A tag must close before the next "<". In "1 < 2 <b>" the search from the first "<"
            // stops at the second, so the first is an ordinary character.
            const size_t end = text[0] == '<' ? text.find_first_of("<>", 1) : text.npos;
            // If the tag is refused, only its "<" is taken as a character and reading goes on
            // right behind it. Either branch consumes something, so the loop ends.
            if (end != text.npos && text[end] == '>' && TakeTag(text.substr(1, end - 1)))
                text.remove_prefix(end + 1);
            else
                Add(Text::TakeCharacter(text));
        }
        return std::move(_result);
    }

private:
    void Add(char32_t code) { _result.Characters.push_back({code, static_cast<uint32_t>(_result.Styles.size() - 1)}); }

    bool TakeTag(std::string_view inside)
    {
        // These two stand for a character and open nothing, so they do not count towards the
        // nesting.
        if (inside == "br" || inside == "lt")
        {
            Add(inside == "br" ? '\n' : '<');
            return true;
        }
        return inside.starts_with('/') ? Close(inside.substr(1)) : Open(Split(inside));
    }

    bool Open(const Tag& tag)
    {
        // Works on a copy of the style in force, so nested tags add up and a refused tag leaves no
        // trace.
        Style style = _result.Styles.back();
        if (_open.size() == DeepestNesting || !Apply(tag, style))
            return false;
        _open.push_back(tag);
        _result.Styles.push_back(std::move(style));
        return true;
    }

    /// Tags need not close in the order they were opened.
    bool Close(std::string_view name)
    {
        // Searches from the innermost tag outwards: of two open colours, the inner one is closed.
        const auto latest = std::ranges::find(_open.rbegin(), _open.rend(), name, &Tag::Name);
        if (latest == _open.rend())
            return false;
        _open.erase(latest.base() - 1);
        // The style is built anew from the tags still open, in their order. After "<b><i></b>"
        // only italics remain, and after an inner colour closes the outer one is back.
        Style& style = _result.Styles.emplace_back();
        for (const Tag& tag : _open)
            Apply(tag, style);
        return true;
    }

    StyledText _result;
    std::vector<Tag> _open;
};
}

std::string Escape(std::string_view text)
{
    // Only "<" can begin a tag, so nothing else needs replacing: "a<b" becomes "a<lt>b".
    return Text::Replace(text, "<", "<lt>");
}

StyledText Parse(std::string_view text)
{
    return Parser().Run(text);
}

StyledText Plain(std::string_view text)
{
    StyledText result;
    // Index 0 is the default style that every `StyledText` starts with.
    while (!text.empty())
        result.Characters.push_back({Text::TakeCharacter(text), 0});
    return result;
}
}
