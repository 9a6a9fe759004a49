#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Game
{
/// An id or a code. It only views the code; keys of the two kinds are never compared with each other.
class ContentKey
{
public:
    ContentKey(int32_t id) : _idOrLength(static_cast<uint32_t>(id)), _hash(Spread(_idOrLength)) {}
    ContentKey(std::string_view code)
        : _code(code.data()), _idOrLength(static_cast<uint32_t>(code.size())),
          _hash(Spread(std::hash<std::string_view>()(code)))
    {
    }

    uint32_t Hash() const { return _hash; }
    bool IsCode() const { return _code != nullptr; }
    int32_t Id() const { return static_cast<int32_t>(_idOrLength); }
    std::string_view Code() const { return {_code, _idOrLength}; }
    std::string ToText() const { return IsCode() ? std::string(Code()) : std::to_string(Id()); }

    bool operator==(const ContentKey& other) const
    {
        if (_hash != other._hash || _idOrLength != other._idOrLength || IsCode() != other.IsCode())
            return false;
        return !IsCode() || Code() == other.Code();
    }

private:
    static uint32_t Spread(uint64_t value)
    {
        constexpr uint64_t GoldenRatio = 0x9E3779B97F4A7C15;
        return static_cast<uint32_t>((value * GoldenRatio) >> 32);
    }

    const char* _code = nullptr;
    uint32_t _idOrLength;
    uint32_t _hash;
};

/// Numbers keys in the order in which they come, and finds the numbers again. It allocates nothing per key.
class KeyIndex
{
public:
    static constexpr uint32_t None = UINT32_MAX;

    /// Makes room, so that adding this many keys moves nothing.
    void Reserve(size_t count);
    /// The number of the key, which is the former `Count` if the key is new.
    uint32_t Add(const ContentKey& key);
    uint32_t Find(const ContentKey& key) const { return _slots.empty() ? None : _slots[SlotOf(key)]; }

    size_t Count() const { return _keys.size(); }
    const ContentKey& KeyAt(size_t number) const { return _keys[number]; }

private:
    /// The slot that holds the key's number, or the free one that would.
    size_t SlotOf(const ContentKey& key) const;

    std::vector<ContentKey> _keys;
    /// Open addressing; a power of two in size and at most half full.
    std::vector<uint32_t> _slots;
};
}
