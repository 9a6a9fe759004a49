/*
 * Splits an absolute address into its parts, joins them again, and writes and reads query strings.
 * Parsing cuts pieces off the text one after another, so each step relies on what the step before
 * has left over. Escapes stay as they are in the address; only the two query functions encode and
 * decode.
 */
#include "Engine/Net/Url.h"

#include "Engine/Base/Text.h"
#include "Engine/Net/Encoding.h"

#include <algorithm>

namespace Engine
{
std::optional<Url> Url::Parse(std::string_view text)
{
    if (std::ranges::any_of(text, [](unsigned char letter) { return letter <= ' ' || letter == 0x7F; }))
        return std::nullopt;

    Url url;
    url.Scheme = Text::ToLower(Text::TakeUntil(text, "://"));
    if (url.Scheme.empty() || url.Scheme.find_first_of(":/?#") != std::string::npos)
        return std::nullopt;

    // The fragment goes first, because a "?" behind the "#" belongs to it and starts no query.
    std::string_view beforeFragment = Text::TakeUntil(text, "#");
    url.Fragment = text;
    std::string_view authority = Text::TakeUntil(beforeFragment, "?");
    url.Query = beforeFragment;
    if (const size_t slash = authority.find('/'); slash != std::string_view::npos)
    {
        url.Path = authority.substr(slash);
        authority = authority.substr(0, slash);
    }
    // The path is already cut off, so an "@" in it is not taken for the end of the user info.
    if (const size_t at = authority.rfind('@'); at != std::string_view::npos)
    {
        url.UserInfo = authority.substr(0, at);
        authority.remove_prefix(at + 1);
    }
    // "[::1]:80" has port 80, while "[::1]" ends in its bracket and so has none, despite its
    // colons.
    if (const size_t colon = authority.rfind(':'); colon != std::string_view::npos && !authority.ends_with(']'))
    {
        url.Port = Text::ParseInt(authority.substr(colon + 1));
        if (!url.Port || *url.Port < 0 || *url.Port > UINT16_MAX)
            return std::nullopt;
        authority = authority.substr(0, colon);
    }
    url.Host = authority;
    if (url.Host.empty())
        return std::nullopt;
    return url;
}

bool Url::IsSecure() const
{
    return Scheme == "https" || Scheme == "wss";
}

int Url::PortOrDefault() const
{
    return Port.value_or(IsSecure() ? 443 : 80);
}

std::string Url::PathAndQuery() const
{
    // An empty query loses its "?", so "/a?" comes back as "/a".
    return Query.empty() ? Path : Path + "?" + Query;
}

std::string Url::ToString() const
{
    std::string text = Scheme + "://";
    if (!UserInfo.empty())
        text += UserInfo + "@";
    text += Host;
    if (Port)
        text += ":" + std::to_string(*Port);
    text += PathAndQuery();
    if (!Fragment.empty())
        text += "#" + Fragment;
    return text;
}

std::string MakeQuery(const std::vector<std::pair<std::string_view, std::string_view>>& values)
{
    std::string query;
    for (const auto& [name, value] : values)
    {
        if (!query.empty())
            query += '&';
        query += Encoding::PercentEncode(name) + "=" + Encoding::PercentEncode(value);
    }
    return query;
}

std::optional<std::string> FindInQuery(std::string_view query, std::string_view name)
{
    // Here, unlike in a path, "+" is a blank.
    const auto decode = [](std::string_view part) { return Encoding::PercentDecode(Text::Replace(part, "+", " ")); };
    // Pairs are split before they are decoded, so an escaped "&" or "=" stays part of its name or
    // value.
    while (!query.empty())
    {
        std::string_view pair = Text::TakeUntil(query, "&");
        if (decode(Text::TakeUntil(pair, "=")) == name)
            return decode(pair);
    }
    return std::nullopt;
}
}
