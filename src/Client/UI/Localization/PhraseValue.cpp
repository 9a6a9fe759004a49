#include "Client/UI/Localization/PhraseValue.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Canvas/Markup.h"
#include "Runtime/Extensions/StringExtensions.h"

namespace Game
{
PhraseValue::PhraseValue(std::string_view text) : _value(Engine::Markup::Escape(text)) {}

PhraseValue PhraseValue::Markup(std::string text)
{
    PhraseValue value;
    value._value = std::move(text);
    return value;
}

PhraseValue PhraseValue::Phrase(std::string_view key)
{
    PhraseValue value;
    value._value = PhraseKey{std::string(key)};
    return value;
}

FormatArgument PhraseValue::AsArgument(std::deque<std::string>& texts) const
{
    if (const auto* phrase = std::get_if<PhraseKey>(&_value))
        return texts.emplace_back(LocalizationSystem::Client().LocalizationSystem->TextOf(phrase->Key));
    if (const auto* text = std::get_if<std::string>(&_value))
        return *text;
    return std::get<FormatArgument>(_value);
}

std::string PhraseValues::Fill(const std::string& text) const
{
    if (empty())
        return text;
    std::deque<std::string> texts;
    std::vector<FormatArgument> arguments;
    for (const PhraseValue& value : *this)
        arguments.push_back(value.AsArgument(texts));
    return SafeFormatList(text, arguments);
}
}
