#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Bytes as text and back. Callable from any thread.
namespace Engine::Encoding
{
/// Two lower-case digits a byte.
std::string ToHex(std::string_view bytes);

std::string ToBase64(std::string_view bytes);
/// The alphabet for addresses ("-" and "_"), without padding.
std::string ToBase64Url(std::string_view bytes);
/// Reads both alphabets, with or without padding. None if the text is not Base64.
std::optional<std::string> FromBase64(std::string_view text);

/// Makes any value safe inside an address: all but letters, digits and "-._~" become "%XX".
std::string PercentEncode(std::string_view value);
/// Reads a part of an address: "%XX" is a byte. A "%" without two digits stands for itself.
std::string PercentDecode(std::string_view text);
}
