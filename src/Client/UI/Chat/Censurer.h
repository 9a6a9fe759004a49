#pragma once

#include <string>
#include <vector>

namespace Game
{
/// Masks listed words in any letter case, also inside longer words. The text keeps its number of characters.
class Censurer
{
public:
    /// The words are looked for in this order; an empty one is skipped.
    Censurer(const std::vector<std::string>& censuredWords, char32_t censuredSymbol);

    std::string Censure(std::string_view text) const;

private:
    /// In lower case.
    std::vector<std::u32string> _censuredWords;
    char32_t _censuredSymbol;
};
}
