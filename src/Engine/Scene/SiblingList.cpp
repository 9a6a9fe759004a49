/*
 * Adds and removes siblings in a vector whose front may hold unused slots, so positions count from
 * `_first`.
 */
#include "Engine/Scene/SiblingList.h"

#include <algorithm>
#include <utility>

namespace Engine
{
void SiblingList::Insert(int index, SceneObject& object)
{
    _slots.insert(_slots.begin() + _first + std::clamp<ptrdiff_t>(index, 0, std::ssize(Items())), &object);
}

void SiblingList::Remove(const SceneObject& object)
{
    if (_slots[_first] == &object)
        ++_first;
    else
        _slots.erase(std::find(_slots.rbegin(), _slots.rend(), &object).base() - 1);

    // With 5 slots, taking the front three times makes `_first` 3; 6 > 5, so those slots are
    // erased.
    if (_first * 2 > _slots.size())
        _slots.erase(_slots.begin(), _slots.begin() + std::exchange(_first, 0));
}
}
