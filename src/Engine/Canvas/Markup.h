#pragma once

#include "Engine/Base/Color.h"

#include <vector>

/// The mark-up of labels. What is not exactly one of these tags is shown as it stands; a tag that is never closed
/// holds to the end.
///
///     <b> <i> <u>   <size=36> <size=60%> <size=+4>   <color=#ffcc00> <color=red>   <nobr>   <link="id">
///     <br> a line break     <lt> the character "<"
namespace Engine::Markup
{
/// Makes text from outside, such as a player's name, safe to put between tags: it will be shown letter for letter.
std::string Escape(std::string_view text);

struct Style
{
    /// The size is `SizeFactor` times the label's, plus `SizeOffset`.
    float SizeFactor = 1;
    float SizeOffset = 0;
    std::optional<Engine::Color> Color;
    bool IsBold = false;
    bool IsItalic = false;
    bool IsUnderlined = false;
    bool IsUnbreakable = false;
    std::optional<std::string> Link;
};

struct StyledText
{
    struct Character
    {
        char32_t Code;
        uint32_t StyleIndex;
    };

    std::vector<Character> Characters;
    std::vector<Style> Styles{Style()};
};

StyledText Parse(std::string_view text);
StyledText Plain(std::string_view text);
}
