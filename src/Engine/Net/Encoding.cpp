/*
 * Turns bytes into hexadecimal, Base64 and percent-encoded text, and reads the last two back.
 * `FromBase64` refuses malformed text, whereas `PercentDecode` keeps a malformed escape as it
 * stands. Both directions of Base64 gather bits in a 32-bit number; old bits may fall off its top,
 * because only the lowest are still to be read.
 */
#include "Engine/Net/Encoding.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

namespace Engine::Encoding
{
namespace
{
constexpr std::string_view Base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr std::string_view Base64UrlDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

void AppendHex(std::string& text, uint8_t byte, const char* digits)
{
    text += digits[byte >> 4];
    text += digits[byte & 15];
}

std::string ToSextets(std::string_view bytes, std::string_view digits)
{
    std::string text;
    uint32_t bits = 0;
    int bitCount = 0;
    // Unsigned, as a negative `char` would fill the upper bits with ones.
    for (const uint8_t byte : bytes)
    {
        bits = bits << 8 | byte;
        for (bitCount += 8; bitCount >= 6; bitCount -= 6)
            text += digits[bits >> (bitCount - 6) & 63];
    }
    // Fills the last digit up with zero bits. The single byte "M" (0x4D) gives 19, or "T", and
    // leaves the bits 01, which become 010000 or "Q".
    if (bitCount > 0)
        text += digits[bits << (6 - bitCount) & 63];
    return text;
}
}

std::string ToHex(std::string_view bytes)
{
    std::string text;
    for (const uint8_t byte : bytes)
        AppendHex(text, byte, "0123456789abcdef");
    return text;
}

std::string ToBase64(std::string_view bytes)
{
    std::string text = ToSextets(bytes, Base64Digits);
    // Rounds up to whole groups of four, so "TQ" becomes "TQ==", and empty text stays empty.
    text.resize((text.size() + 3) / 4 * 4, '=');
    return text;
}

std::string ToBase64Url(std::string_view bytes)
{
    return ToSextets(bytes, Base64UrlDigits);
}

std::optional<std::string> FromBase64(std::string_view text)
{
    // Padding is optional: "TQ", "TQ=" and "TQ==" all read as "M".
    for (int padding = 0; padding < 2 && text.ends_with('='); ++padding)
        text.remove_suffix(1);
    // A single digit left over holds six bits, too few for a byte.
    if (text.size() % 4 == 1)
        return std::nullopt;

    std::string bytes;
    uint32_t bits = 0;
    int bitCount = 0;
    for (const char digit : text)
    {
        // Accepts both alphabets, even mixed. A failed search gives `npos`, the largest value, so
        // the smaller result is the one that was found.
        const size_t value = std::min(Base64Digits.find(digit), Base64UrlDigits.find(digit));
        if (value == std::string_view::npos)
            return std::nullopt;
        bits = bits << 6 | static_cast<uint32_t>(value);
        for (bitCount += 6; bitCount >= 8; bitCount -= 8)
            bytes += static_cast<char>(bits >> (bitCount - 8));
    }
    return bytes;
}

std::string PercentEncode(std::string_view value)
{
    std::string text;
    for (const char letter : value)
    {
        // These are the unreserved characters of a URI. Others are encoded byte by byte, so "é" in
        // UTF-8 becomes "%C3%A9".
        if (letter == '.' || letter == '~' || Base64UrlDigits.find(letter) != std::string_view::npos)
        {
            text += letter;
            continue;
        }
        text += '%';
        AppendHex(text, letter, "0123456789ABCDEF");
    }
    return text;
}

std::string PercentDecode(std::string_view text)
{
    std::string value;
    for (size_t index = 0; index < text.size(); ++index)
    {
        const char* digits = text.data() + index + 1;
        uint8_t byte = 0;
        // Two hexadecimal digits must follow inside the text: "%41" becomes "A", while "%4" and
        // "%zz" are copied unchanged. A plus sign stays a plus sign.
        if (text[index] == '%' && index + 2 < text.size() &&
            std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2)
        {
            value += static_cast<char>(byte);
            index += 2;
        }
        else
        {
            value += text[index];
        }
    }
    return value;
}
}
