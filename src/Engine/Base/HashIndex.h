#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Engine
{
/// How a key is passed to a look-up: texts as a view, so that no string is built for it.
template <class K>
using KeyView = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

/// Finds the position of a key in someone else's vector of entries, each with a member `Key`. It stores hashes and
/// positions only, so one compiled table serves all key types.
class HashIndex
{
public:
    static constexpr int NotFound = -1;

    template <class K>
    static size_t HashOf(KeyView<K> key)
    {
        return std::hash<std::remove_cvref_t<KeyView<K>>>()(key);
    }

    template <class K, class Entry>
    int Find(const std::vector<Entry>& entries, KeyView<K> key) const
    {
        const size_t hash = HashOf<K>(key);
        size_t probes = 0;
        int position = NextCandidate(hash, probes);
        while (position != NotFound && !(entries[position].Key == key))
            position = NextCandidate(hash, probes);
        return position;
    }

    /// Throws `std::out_of_range` for a key that had to be there, and names it if it is a text or a number.
    template <class K>
    [[noreturn]] void FailToFind(KeyView<K> key) const
    {
        if constexpr (std::is_same_v<K, std::string>)
            ThrowMissing(std::string(key));
        else if constexpr (std::is_integral_v<K> || std::is_enum_v<K>)
            ThrowMissing(std::to_string(static_cast<int64_t>(key)));
        else
            ThrowMissing("that was asked for");
    }

    void Add(size_t hash, int position);
    /// Follows the erasure of an entry: forgets `position` and lowers the positions behind it.
    void Erase(int position);
    void Clear() { _slots.clear(); }
    int Count() const { return _slots.empty() ? 0 : _count; }

private:
    struct Slot
    {
        uint32_t Hash = 0;
        int Position = NotFound;
    };

    /// The next position stored under `hash`; `probes` starts at 0 and remembers how far the search has come.
    int NextCandidate(size_t hash, size_t& probes) const;
    [[noreturn]] void ThrowMissing(const std::string& key) const;
    void Place(Slot slot);
    void Rebuild(size_t slotCount);

    std::vector<Slot> _slots; ///< open addressing; a power of two, at most half full
    int _count = 0;           ///< means nothing while there are no slots, as after a move
};
}
