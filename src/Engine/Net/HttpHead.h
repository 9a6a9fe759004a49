#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine
{
/// The lines that lead an HTTP request or answer.
struct HttpHead
{
    static constexpr std::string_view End = "\r\n\r\n";

    std::string FirstLine;
    /// Names in lower case.
    std::vector<std::pair<std::string, std::string>> Fields;

    /// `text` is everything before `End`. Lines without a colon are passed over.
    static HttpHead Parse(std::string_view text);

    /// The value of the first field with that lower-case name, or empty.
    std::string_view Field(std::string_view name) const;
};
}
