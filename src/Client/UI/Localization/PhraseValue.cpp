#include "Client/UI/Localization/PhraseValue.h"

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

FormatArgument PhraseValue::AsArgument() const
{
    return std::visit([](const auto& value) { return FormatArgument(value); }, _value);
}

std::string PhraseValues::Fill(const std::string& text) const
{
    if (empty())
        return text;
    std::vector<FormatArgument> arguments;
    for (const PhraseValue& value : *this)
        arguments.push_back(value.AsArgument());
    return SafeFormatList(text, arguments);
}
}
