/*
 * Decodes MessagePack by moving one pointer, `_next`, over bytes that the caller owns and must
 * keep alive as long as the views it gets. A read looks at the code under the pointer, picks the
 * form by its distance from the first code of its kind, and passes code and content together. Take
 * and Peek guard the end of the bytes, and errors leave through Fail.
 */
#include "WebContent/Binary/MessagePackReader.h"

#include "Engine/Base/Format.h"
#include "WebContent/ContentError.h"

#include <bit>
#include <utility>

namespace Game
{
using namespace PackCode;

namespace
{
// How many codes follow each other for one kind of value.
constexpr int FixCounts = 16;
constexpr int FixTextLengths = 32;
// For 1, 2, 4, 8 and 16 bytes of data.
constexpr int FixExtensionForms = 5;
constexpr int IntegerForms = 4;
constexpr int LengthForms = 3;
constexpr int CountForms = 2;
}

bool MessagePackReader::IsAtArray() const
{
    return IsAt(FixArray, FixCounts) || IsAt(Array16, CountForms);
}

bool MessagePackReader::IsAtExtension() const
{
    return IsAt(FixExtension1, FixExtensionForms) || IsAt(Extension8, LengthForms);
}

bool MessagePackReader::ReadBool()
{
    if (Peek() != False && Peek() != True)
        Fail("true or false");
    return TakeNumber(1) == True;
}

int32_t MessagePackReader::ReadWideInt32()
{
    const char* start = _next;
    const int64_t number = ReadInt64();
    if (!std::in_range<int32_t>(number))
    {
        // Goes back so that the error shows the code and position of the number itself, not of
        // what follows it.
        _next = start;
        Fail("a whole number of 32 bits");
    }
    return static_cast<int32_t>(number);
}

int64_t MessagePackReader::ReadInt64()
{
    const uint8_t code = Peek();
    // These codes are the number: 0x05 is 5, and 0xff as a signed byte is -1.
    if (code < FixMap || code >= NegativeFixInteger)
        return static_cast<int8_t>(*_next++);
    if (IsAt(Unsigned8, IntegerForms))
    {
        const uint64_t number = TakeSized(Unsigned8, 1);
        if (!std::in_range<int64_t>(number))
            Fail("a whole number of 63 bits to end here");
        return static_cast<int64_t>(number);
    }
    if (!IsAt(Signed8, IntegerForms))
        Fail("a whole number");
    // Shifts the sign bit to the top and back down to spread it. For one byte 64 - 8 leaves 56
    // bits, and 0xff comes back as -1. `code` was read earlier because TakeSized moves on.
    const int unusedBits = 64 - (8 << (code - Signed8));
    return static_cast<int64_t>(TakeSized(Signed8, 1) << unusedBits) >> unusedBits;
}

float MessagePackReader::ReadFloat()
{
    if (Peek() == Float32)
        return std::bit_cast<float>(static_cast<uint32_t>(TakeSized(Float32, sizeof(float))));
    if (Peek() == Float64)
        return static_cast<float>(std::bit_cast<double>(TakeSized(Float64, sizeof(double))));
    // Not left to ReadInt64, which refuses unsigned numbers above 63 bits. A float can take them,
    // with rounding.
    if (IsAt(Unsigned8, IntegerForms))
        return static_cast<float>(TakeSized(Unsigned8, 1));
    return static_cast<float>(ReadInt64());
}

std::string_view MessagePackReader::ReadLongText()
{
    if (TakeNil())
        return {};
    if (!IsAt(Text8, LengthForms))
        Fail("a text");
    // 0xda 0x01 0x00 is the second form, with a length of two bytes, here 256.
    return Take(TakeSized(Text8, 1));
}

std::string_view MessagePackReader::ReadBinary()
{
    if (!IsAt(Binary8, LengthForms))
        Fail("binary data");
    return Take(TakeSized(Binary8, 1));
}

MessagePackReader::Extension MessagePackReader::ReadExtension()
{
    if (!IsAtExtension())
        Fail("an extension");
    // The short forms hold the length in the code: 0xd6 is two past the first, so 1 << 2 gives 4
    // bytes. The type byte comes after the length and before the data, so these reads must keep
    // their order.
    const size_t length =
        IsAt(Extension8, LengthForms) ? TakeSized(Extension8, 1) : size_t{1} << (TakeNumber(1) - FixExtension1);
    const auto type = static_cast<int8_t>(TakeNumber(1));
    return {type, Take(length)};
}

size_t MessagePackReader::ReadArrayCount()
{
    return ReadCount(FixArray, Array16, 1, "an array");
}

size_t MessagePackReader::ReadMapCount()
{
    return ReadCount(FixMap, Map16, 2, "a map");
}

size_t MessagePackReader::ReadCount(uint8_t fixCode, uint8_t wideCode, size_t valuesPerItem, std::string_view expected)
{
    size_t count = 0;
    if (IsAt(fixCode, FixCounts))
        count = static_cast<uint8_t>(*_next++) - fixCode;
    else if (IsAt(wideCode, CountForms))
        count = TakeSized(wideCode, 2);
    else
        Fail(expected);
    // Each value takes at least one byte, so a greater count must be false. Refusing it here lets
    // callers reserve memory by the count.
    if (count * valuesPerItem > Remaining())
        Fail("more items than bytes are left");
    return count;
}

void MessagePackReader::Skip(size_t count)
{
    // Counts open values instead of calling itself, so deep nesting costs no stack. For [1, [2,
    // 3]] the count runs 1, 2, 1, 2, 1, 0.
    while (count > 0)
        count = count - 1 + SkipHead();
}

size_t MessagePackReader::SkipHead()
{
    if (IsAtArray())
        return ReadArrayCount();
    // Each entry is two values, a key and what it maps to.
    if (IsAt(FixMap, FixCounts) || IsAt(Map16, CountForms))
        return 2 * ReadMapCount();

    if (IsAtExtension())
        ReadExtension();
    else if (IsAt(Binary8, LengthForms))
        ReadBinary();
    else if (IsAt(FixText, FixTextLengths) || IsAt(Text8, LengthForms) || Peek() == Nil)
        ReadText();
    else if (Peek() == False || Peek() == True)
        ReadBool();
    else
        ReadFloat();
    return 0;
}

uint64_t MessagePackReader::TakeNumber(size_t width)
{
    uint64_t number = 0;
    // The first byte weighs most: 0x01 0x02 gives 258.
    for (const char byte : Take(width))
        number = number << 8 | static_cast<uint8_t>(byte);
    return number;
}

uint64_t MessagePackReader::TakeSized(uint8_t firstCode, size_t firstWidth)
{
    // Steps over the code without looking for the end, so callers must have checked with Peek or
    // IsAt that it is one of theirs.
    const int form = static_cast<uint8_t>(*_next++) - firstCode;
    return TakeNumber(firstWidth << form);
}

void MessagePackReader::Fail(std::string_view expected) const
{
    // Shows the byte under `_next`. After a code or length has been passed, that is the byte
    // behind it.
    const std::string found = _next == _end ? "the end" : Engine::Format("0x{0:x2}", static_cast<uint8_t>(*_next));
    throw ContentError(Engine::Format("expected {0}, found {1} at byte {2}", expected, found, _next - _start));
}
}
