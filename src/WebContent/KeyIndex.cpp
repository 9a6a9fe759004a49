/*
 * Keeps keys in order of arrival and finds their numbers by linear probing through `SlotOf`.
 */
#include "WebContent/KeyIndex.h"

#include <bit>

namespace Game
{
void KeyIndex::Reserve(size_t count)
{
    if (2 * count <= _slots.size())
        return;
    _keys.reserve(count);
    _slots.assign(std::bit_ceil(2 * count), None);
    for (uint32_t number = 0; number < _keys.size(); ++number)
        _slots[SlotOf(_keys[number])] = number;
}

uint32_t KeyIndex::Add(const ContentKey& key)
{
    // Growing first guarantees a free slot, without which `SlotOf` could loop forever. With 4 keys
    // in 8 slots, `Reserve(9)` makes `bit_ceil(18)`, or 32, slots.
    if (2 * _keys.size() >= _slots.size())
        Reserve(2 * _keys.size() + 1);
    uint32_t& slot = _slots[SlotOf(key)];
    if (slot == None)
    {
        slot = static_cast<uint32_t>(_keys.size());
        _keys.push_back(key);
    }
    return slot;
}

size_t KeyIndex::SlotOf(const ContentKey& key) const
{
    const size_t mask = _slots.size() - 1;
    size_t slot = key.Hash() & mask;
    while (_slots[slot] != None && _keys[_slots[slot]] != key)
        slot = (slot + 1) & mask;
    return slot;
}
}
