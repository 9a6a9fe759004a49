#pragma once

#include "Engine/Base/Format.h"
#include "Runtime/Game.h"

#include <deque>
#include <functional>
#include <vector>

namespace Game
{
/// What fills a place such as "{0}" of a phrase, kept for the next change of language.
/// A text is shown letter for letter, so a player's name is safe here; only `Markup` lets tags through.
class PhraseValue
{
public:
    PhraseValue(std::string_view text);
    PhraseValue(const std::string& text) : PhraseValue(std::string_view(text)) {}
    PhraseValue(const char* text) : PhraseValue(std::string_view(text)) {}
    template <class Number>
        requires std::is_arithmetic_v<Number>
    PhraseValue(Number number) : _value(FormatArgument(number))
    {
    }

    /// Lets tags through, so it is only for texts of our own.
    static PhraseValue Markup(std::string text);
    /// Asked again at every change of language. As with `Markup`, tags work.
    static PhraseValue Told(std::function<std::string()> text);
    /// The text of another phrase, which follows the language, too.
    static PhraseValue Phrase(std::string_view key);

    /// Views this value; a text that follows the language is put into `texts` and viewed there.
    FormatArgument AsArgument(std::deque<std::string>& texts) const;

private:
    PhraseValue() = default;

    std::variant<std::string, FormatArgument, std::function<std::string()>> _value;
};

/// `{count, name}`
struct PhraseValues : std::vector<PhraseValue>
{
    PhraseValues() = default;
    PhraseValues(std::initializer_list<PhraseValue> values) : vector(values) {}

    /// Without values the text stays as it is, braces and all.
    std::string Fill(const std::string& text) const;
};
}
