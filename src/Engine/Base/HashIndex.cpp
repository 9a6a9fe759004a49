/*
 * Keeps an open-addressed table with linear probing over entries that the caller owns. `Find` asks
 * `NextCandidate` for one position after another with the same hash and compares the keys itself.
 * The caller has to pair an added or erased entry with `Add` or `Erase`, or the positions go
 * stale.
 */
#include "Engine/Base/HashIndex.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace Engine
{
namespace
{
constexpr size_t FewestSlots = 8;

/// The standard hash of a number is the number; the golden ratio spreads regular keys over the table.
uint32_t Spread(size_t hash)
{
    return static_cast<uint32_t>((hash * 0x9E3779B97F4A7C15ull) >> 32);
}
}

int HashIndex::NextCandidate(size_t hash, size_t& probes) const
{
    if (_slots.empty())
        return NotFound;
    const uint32_t spread = Spread(hash);
    // Ends because the table is at most half full, so the search meets an empty slot.
    while (true)
    {
        const Slot& slot = _slots[(spread + probes++) & (_slots.size() - 1)];
        if (slot.Position == NotFound || slot.Hash == spread)
            return slot.Position;
    }
}

void HashIndex::Add(size_t hash, int position)
{
    // Makes room first: with 8 slots the fifth key doubles them to 16.
    if (static_cast<size_t>(Count()) * 2 >= _slots.size())
        Rebuild(std::max(FewestSlots, _slots.size() * 2));
    Place({Spread(hash), position});
}

void HashIndex::Erase(int position)
{
    for (Slot& slot : _slots)
    {
        if (slot.Position == position)
            slot = {};
        else if (slot.Position > position)
            --slot.Position;
    }
    // A gap would end searches for keys that were pushed past it, so all are placed anew.
    Rebuild(_slots.size());
}

void HashIndex::ThrowMissing(const std::string& key) const
{
    throw std::out_of_range("Expected the key " + key + " in a map, found " + std::to_string(Count()) + " others");
}

void HashIndex::Place(Slot slot)
{
    const size_t mask = _slots.size() - 1;
    size_t i = slot.Hash & mask;
    while (_slots[i].Position != NotFound)
        i = (i + 1) & mask;
    _slots[i] = slot;
    ++_count;
}

void HashIndex::Rebuild(size_t slotCount)
{
    _count = 0;
    for (const Slot& slot : std::exchange(_slots, std::vector<Slot>(slotCount)))
    {
        if (slot.Position != NotFound)
            Place(slot);
    }
}
}
