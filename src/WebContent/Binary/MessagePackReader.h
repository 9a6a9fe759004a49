#pragma once

#include <cstdint>
#include <string_view>

namespace Game
{
/// The first bytes of MessagePack values. Of the forms that differ only in width, the narrowest is named.
namespace PackCode
{
constexpr uint8_t FixMap = 0x80;
constexpr uint8_t FixArray = 0x90;
constexpr uint8_t FixText = 0xa0;
constexpr uint8_t Nil = 0xc0;
constexpr uint8_t False = 0xc2;
constexpr uint8_t True = 0xc3;
constexpr uint8_t Binary8 = 0xc4;
constexpr uint8_t Extension8 = 0xc7;
constexpr uint8_t Float32 = 0xca;
constexpr uint8_t Float64 = 0xcb;
constexpr uint8_t Unsigned8 = 0xcc;
constexpr uint8_t Signed8 = 0xd0;
constexpr uint8_t FixExtension1 = 0xd4;
constexpr uint8_t Text8 = 0xd9;
constexpr uint8_t Array16 = 0xdc;
constexpr uint8_t Map16 = 0xde;
constexpr uint8_t NegativeFixInteger = 0xe0;

constexpr int8_t TimestampExtension = -1;
}

/// Reads MessagePack values one after another without copying or allocating. Every read throws `ContentError` on a
/// value of another kind, and on a length or count that the remaining bytes cannot hold.
class MessagePackReader
{
public:
    struct Extension
    {
        int8_t Type;
        std::string_view Data;
    };

    explicit MessagePackReader(std::string_view bytes)
        : _start(bytes.data()), _next(_start), _end(_start + bytes.size())
    {
    }

    std::string_view Rest() const { return {_next, Remaining()}; }
    size_t Remaining() const { return static_cast<size_t>(_end - _next); }

    bool IsAtArray() const;
    bool IsAtExtension() const;

    /// Passes a nil, if one is next.
    bool TakeNil()
    {
        const bool isNil = Peek() == PackCode::Nil;
        _next += isNil;
        return isNil;
    }

    int32_t ReadInt32()
    {
        if (Peek() < PackCode::FixMap)
            return *_next++;
        return ReadWideInt32();
    }

    /// Nil gives a view whose `data` is null.
    std::string_view ReadText()
    {
        const uint8_t shortLength = Peek() - PackCode::FixText;
        if (shortLength >= PackCode::Nil - PackCode::FixText)
            return ReadLongText();
        ++_next;
        return Take(shortLength);
    }

    bool ReadBool();
    int64_t ReadInt64();
    /// Takes whole numbers too.
    float ReadFloat();
    std::string_view ReadBinary();
    Extension ReadExtension();
    size_t ReadArrayCount();
    size_t ReadMapCount();
    /// Passes `count` whole values, however deeply nested.
    void Skip(size_t count = 1);
    /// Raw bytes as a big-endian number.
    uint64_t TakeNumber(size_t width);

    [[noreturn]] void Fail(std::string_view expected) const;

private:
    uint8_t Peek() const
    {
        if (_next == _end)
            Fail("a value");
        return static_cast<uint8_t>(*_next);
    }

    std::string_view Take(size_t length)
    {
        if (length > Remaining())
            Fail("more bytes than are left");
        _next += length;
        return {_next - length, length};
    }

    bool IsAt(uint8_t firstCode, int forms) const { return Peek() >= firstCode && Peek() < firstCode + forms; }
    /// Passes a code and the number behind it, whose width doubles from form to form.
    uint64_t TakeSized(uint8_t firstCode, size_t firstWidth);
    size_t ReadCount(uint8_t fixCode, uint8_t wideCode, size_t valuesPerItem, std::string_view expected);
    int32_t ReadWideInt32();
    std::string_view ReadLongText();
    /// Passes one value, but not its items; returns how many those are.
    size_t SkipHead();

    const char* _start;
    const char* _next;
    const char* _end;
};
}
