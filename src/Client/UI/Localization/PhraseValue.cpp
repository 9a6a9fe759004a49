/*
 * Holds a value as text, number or function and turns it into a format argument when a phrase is
 * filled. Functions are asked at that moment, which is how a value follows the language.
 */
#include "Client/UI/Localization/PhraseValue.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Canvas/Markup.h"
#include "Runtime/Extensions/StringExtensions.h"

namespace Game
{
PhraseValue::PhraseValue(std::string_view text) : _value(Engine::Markup::Escape(text)) {}

PhraseValue PhraseValue::Markup(std::string text)
{
    // Goes round the public constructor, which would escape the tags.
    PhraseValue value;
    value._value = std::move(text);
    return value;
}

PhraseValue PhraseValue::Told(std::function<std::string()> text)
{
    PhraseValue value;
    value._value = std::move(text);
    return value;
}

PhraseValue PhraseValue::Phrase(std::string_view key)
{
    // The system is looked up at each call, so it must exist by then, not now.
    return Told([key = std::string(key)] { return LocalizationSystem::Client().LocalizationSystem->TextOf(key); });
}

FormatArgument PhraseValue::AsArgument(std::deque<std::string>& texts) const
{
    // Appending to a deque leaves its other elements in place, so earlier views stay valid.
    if (const auto* tell = std::get_if<std::function<std::string()>>(&_value))
        return texts.emplace_back((*tell)());
    if (const auto* text = std::get_if<std::string>(&_value))
        return *text;
    return std::get<FormatArgument>(_value);
}

std::string PhraseValues::Fill(const std::string& text) const
{
    if (empty())
        return text;
    // Must outlive `arguments`, which view into it.
    std::deque<std::string> texts;
    std::vector<FormatArgument> arguments;
    for (const PhraseValue& value : *this)
        arguments.push_back(value.AsArgument(texts));
    return SafeFormatList(text, arguments);
}
}
