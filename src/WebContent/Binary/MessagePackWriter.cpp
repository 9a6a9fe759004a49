#include "WebContent/Binary/MessagePackWriter.h"

#include "WebContent/Binary/MessagePackReader.h"

#include <bit>

namespace Game
{
namespace
{
constexpr size_t MaxFixCount = 15;
constexpr size_t MaxFixText = 31;
constexpr int64_t MinFixInteger = -32;
}

MessagePackWriter& MessagePackWriter::Nil()
{
    return Number(PackCode::Nil, 1);
}

MessagePackWriter& MessagePackWriter::Bool(bool value)
{
    return Number(value ? PackCode::True : PackCode::False, 1);
}

MessagePackWriter& MessagePackWriter::Integer(int64_t value)
{
    const auto bits = static_cast<uint64_t>(value);
    if (value >= MinFixInteger && value <= INT8_MAX)
        return Number(bits, 1);
    if (value > 0)
        return Sized(PackCode::Unsigned8, 1, bits);

    const int form = value >= INT8_MIN ? 0 : value >= INT16_MIN ? 1 : value >= INT32_MIN ? 2 : 3;
    return Number(PackCode::Signed8 + form, 1).Number(bits, size_t{1} << form);
}

MessagePackWriter& MessagePackWriter::Float(float value)
{
    return Number(PackCode::Float32, 1).Number(std::bit_cast<uint32_t>(value), sizeof value);
}

MessagePackWriter& MessagePackWriter::Text(std::string_view text)
{
    if (text.size() <= MaxFixText)
        return Number(PackCode::FixText + text.size(), 1).Raw(text);
    return Sized(PackCode::Text8, 1, text.size()).Raw(text);
}

MessagePackWriter& MessagePackWriter::Binary(std::string_view bytes)
{
    return Sized(PackCode::Binary8, 1, bytes.size()).Raw(bytes);
}

MessagePackWriter& MessagePackWriter::Extension(int8_t type, std::string_view data)
{
    return Sized(PackCode::Extension8, 1, data.size()).Number(static_cast<uint8_t>(type), 1).Raw(data);
}

MessagePackWriter& MessagePackWriter::Timestamp(int64_t unixSeconds)
{
    MessagePackWriter data;
    const uint32_t nanoseconds = 0;
    data.Number(nanoseconds, sizeof nanoseconds).Number(static_cast<uint64_t>(unixSeconds), sizeof unixSeconds);
    return Extension(PackCode::TimestampExtension, data.Bytes());
}

MessagePackWriter& MessagePackWriter::Array(size_t count)
{
    return count <= MaxFixCount ? Number(PackCode::FixArray + count, 1) : Sized(PackCode::Array16, 2, count);
}

MessagePackWriter& MessagePackWriter::Map(size_t count)
{
    return count <= MaxFixCount ? Number(PackCode::FixMap + count, 1) : Sized(PackCode::Map16, 2, count);
}

MessagePackWriter& MessagePackWriter::Raw(std::string_view bytes)
{
    _bytes += bytes;
    return *this;
}

MessagePackWriter& MessagePackWriter::Number(uint64_t value, size_t width)
{
    while (width-- > 0)
        _bytes += static_cast<char>(value >> (8 * width));
    return *this;
}

MessagePackWriter& MessagePackWriter::Sized(uint8_t firstCode, size_t firstWidth, uint64_t value)
{
    int form = 0;
    while (static_cast<size_t>(std::bit_width(value)) > 8 * (firstWidth << form))
        ++form;
    return Number(firstCode + form, 1).Number(value, firstWidth << form);
}
}
