#include "Client/UI/Chat/Censurer.h"

#include "Engine/Base/Text.h"
#include "Runtime/Game.h"

namespace Game
{
Censurer::Censurer(const std::vector<std::string>& censuredWords, char32_t censuredSymbol)
    : _censuredSymbol(censuredSymbol)
{
    for (const std::string& word : censuredWords)
        if (!word.empty())
            _censuredWords.push_back(Text::Decode(Text::ToLower(word)));
}

std::string Censurer::Censure(std::string_view text) const
{
    std::u32string masked = Text::Decode(text);
    std::u32string searched = Text::Decode(Text::ToLower(text));
    for (const std::u32string& word : _censuredWords)
    {
        for (size_t at = searched.find(word); at != searched.npos; at = searched.find(word, at + word.size()))
        {
            masked.replace(at, word.size(), word.size(), _censuredSymbol);
            searched.replace(at, word.size(), word.size(), _censuredSymbol);
        }
    }
    return Text::Encode(masked);
}
}
