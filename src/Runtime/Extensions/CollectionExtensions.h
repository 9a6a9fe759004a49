#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Random.h"
#include "Runtime/Game.h"

#include <vector>

namespace Game
{
/// Takes a container or text, or a pointer or optional of one.
template <class Items>
bool IsNullOrEmpty(const Items& items)
{
    if constexpr (requires { std::begin(items); })
        return std::begin(items) == std::end(items);
    else
        return !items || IsNullOrEmpty(*items);
}

/// Uses the shared generator. Two items keep their order, so that two sounds shuffled after each round alternate.
template <class List>
void Shuffle(List& list)
{
    if (std::size(list) > 2)
        Random::Shared().Shuffle(list);
}

/// One draw from the shared generator.
template <class List>
auto& GetRandomElement(const List& list)
{
    if (std::empty(list))
        throw std::invalid_argument("List must be non empty");
    return Random::Shared().Pick(list);
}

/// Runs of `chunkSize` items; the last may be shorter. A size below 1 gives one chunk with everything.
template <class Items>
auto ChunkBy(const Items& source, int chunkSize)
{
    std::vector<std::vector<std::remove_cvref_t<decltype(*std::begin(source))>>> chunks(chunkSize < 1 ? 1 : 0);
    for (const auto& item : source)
    {
        if (chunks.empty() || (chunkSize > 0 && std::ssize(chunks.back()) == chunkSize))
            chunks.emplace_back();
        chunks.back().push_back(item);
    }
    return chunks;
}

/// Appends a pointer or other cheap value and gives it back: `_money = AddTo(std::make_shared<Money>(), _parts);`
template <class T, class Element>
T AddTo(T value, std::vector<Element>& list)
{
    list.push_back(value);
    return value;
}

/// Takes a list of handles or of pointers; a `Ref` whose object is gone is passed over. The items must leave the list
/// alone.
template <class List>
void DisposeAndClear(List& list)
{
    for (auto& item : list)
    {
        if constexpr (requires { item.Dispose(); })
            item.Dispose();
        else if (item)
            item->Dispose();
    }
    list.clear();
}

/// Whether the two have any bit in common.
template <class Enum>
    requires std::is_enum_v<Enum>
constexpr bool HasFlag(Enum x, Enum y)
{
    using Bits = std::underlying_type_t<Enum>;
    return (static_cast<Bits>(x) & static_cast<Bits>(y)) != 0;
}

/// Serves functions that return a reference and have nothing to give.
namespace Empty
{
template <class T>
const std::vector<T>& List()
{
    static const std::vector<T> empty;
    return empty;
}

template <class TKey, class TValue>
const OrderedMap<TKey, TValue>& Dictionary()
{
    static const OrderedMap<TKey, TValue> empty;
    return empty;
}
}
}
