/*
 * Splits a head at its line breaks into a first line and fields, kept in order of arrival so that
 * `Field` finds the first of several.
 */
#include "Engine/Net/HttpHead.h"

#include "Engine/Base/Text.h"

namespace Engine
{
HttpHead HttpHead::Parse(std::string_view text)
{
    HttpHead head;
    head.FirstLine = Text::TakeUntil(text, "\r\n");
    while (!text.empty())
    {
        std::string_view line = Text::TakeUntil(text, "\r\n");
        if (line.find(':') == std::string_view::npos)
            continue;
        // Taking the name leaves the value in `line`, later colons included: "Host: a:80" gives
        // "host" and "a:80".
        std::string name = Text::ToLower(Text::TakeUntil(line, ":"));
        head.Fields.emplace_back(std::move(name), Text::Trim(line));
    }
    return head;
}

std::string_view HttpHead::Field(std::string_view name) const
{
    for (const auto& [fieldName, value] : Fields)
        if (fieldName == name)
            return value;
    return {};
}
}
