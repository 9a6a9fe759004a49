#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{
/// An absolute address in its parts, which stay escaped as they were written.
struct Url
{
    std::string Scheme;   ///< lower case
    std::string UserInfo; ///< without the "@"
    std::string Host;     ///< an IPv6 address keeps its brackets
    std::optional<int> Port;
    std::string Path = "/";
    std::string Query;    ///< without the "?"
    std::string Fragment; ///< without the "#"

    /// None unless the text is scheme://host[:port][/...] without blanks or control characters.
    static std::optional<Url> Parse(std::string_view text);

    /// "https" or "wss".
    bool IsSecure() const;
    /// The port, or else the usual one of the scheme.
    int PortOrDefault() const;
    std::string PathAndQuery() const;
    std::string ToString() const;
};

/// "a=1&b=2", with names and values percent-encoded.
std::string MakeQuery(const std::vector<std::pair<std::string_view, std::string_view>>& values);
/// The decoded value of the first `name` in a query.
std::optional<std::string> FindInQuery(std::string_view query, std::string_view name);
}
