#pragma once

// The four ways in which a list of a diff meets the list that a part holds. Each returns whether it applied anything.

#include "Engine/Reactive/ReactiveCollection.h"
#include "Engine/Reactive/ReactiveDictionary.h"
#include "Runtime/Game.h"
#include "Shared/User/Sections/Common.h"

namespace Game
{
/// What a section means by leaving a list out.
enum class WhenAbsent
{
    Keep,
    Empty,
};

namespace UserHelper
{
/// Searches on from its last hit and wraps round. The server keeps the order of its lists, so walking one list while
/// searching the other takes one step a record, with no index to build.
class ResumingSearch
{
public:
    /// The position of a match, or -1.
    template <class List, class Accepts>
    int Find(const List& list, Accepts accepts)
    {
        const size_t count = list.size();
        for (size_t step = 0; step < count; ++step)
        {
            const size_t position = (_next + step) % count;
            if (accepts(list[position]))
            {
                _next = position + 1;
                return static_cast<int>(position);
            }
        }
        return -1;
    }

private:
    size_t _next = 0;
};

/// Removes the items that match none of `available`; the others keep their order.
template <class Item, class Entry, class Matches>
void RemoveMissingItems(ReactiveCollection<Item>& items, const std::vector<Entry>& available, Matches matches)
{
    ResumingSearch search;
    for (int i = 0; i < items.Count();)
    {
        const Item& item = items[i];
        if (search.Find(available, [&](const Entry& entry) { return matches(item, entry); }) < 0)
            items.RemoveAt(i);
        else
            ++i;
    }
}

/// The entries to apply, or null if the list is to stay as it is.
template <class Entry>
const std::vector<Entry>* EntriesOf(const OptionalList<Entry>& entries, WhenAbsent whenAbsent)
{
    static const std::vector<Entry> none;
    if (entries)
        return &*entries;
    return whenAbsent == WhenAbsent::Empty ? &none : nullptr;
}
}

/// Rebuild: all items are made anew. If `create` refuses an entry by throwing, the old items stay.
template <class Item, class Entry, class Create>
bool Rebuild(ReactiveCollection<Item>& items, const OptionalList<Entry>& entries, WhenAbsent whenAbsent, Create create)
{
    const std::vector<Entry>* list = UserHelper::EntriesOf(entries, whenAbsent);
    if (!list)
        return false;
    std::vector<Item> created;
    created.reserve(list->size());
    for (const Entry& entry : *list)
        created.push_back(create(entry));

    items.Clear();
    for (Item& item : created)
        items.Add(std::move(item));
    return true;
}

/// Update or insert: `update(item, entry)` runs for each entry, after its item was created if it is new. Nothing goes.
template <class Item, class Entry, class Matches, class Create, class Update>
bool Upsert(ReactiveCollection<Item>& items, const OptionalList<Entry>& entries, Matches matches, Create create,
            Update update)
{
    if (!entries)
        return false;
    UserHelper::ResumingSearch search;
    for (const Entry& entry : *entries)
    {
        int position = search.Find(items.Items(), [&](const Item& item) { return matches(item, entry); });
        if (position < 0)
        {
            position = items.Count();
            items.Add(create(entry));
        }
        update(items[position], entry);
    }
    return true;
}

template <class Key, class Item, class Entry, class Create, class Update>
bool Upsert(ReactiveDictionary<Key, Item>& items, const OptionalList<Entry>& entries, Key Entry::* key, Create create,
            Update update)
{
    if (!entries)
        return false;
    for (const Entry& entry : *entries)
    {
        if (!items.Contains(entry.*key))
            items.Add(entry.*key, create(entry));
        update(items.At(entry.*key), entry);
    }
    return true;
}

/// Append only: entries that match no item are added. Nothing changes or goes.
template <class Item, class Entry, class Matches, class Create>
bool AppendMissing(ReactiveCollection<Item>& items, const OptionalList<Entry>& entries, Matches matches, Create create)
{
    return Upsert(items, entries, matches, create, [](const Item&, const Entry&) {});
}

/// Synchronise by key: like `Upsert`, but items that the list no longer names go first. Those that stay keep their
/// identity, and so their subscribers.
template <class Item, class Entry, class Matches, class Create, class Update>
bool Synchronise(ReactiveCollection<Item>& items, const OptionalList<Entry>& entries, WhenAbsent whenAbsent,
                 Matches matches, Create create, Update update)
{
    const std::vector<Entry>* list = UserHelper::EntriesOf(entries, whenAbsent);
    if (!list)
        return false;
    UserHelper::RemoveMissingItems(items, *list, matches);
    Upsert(items, entries, matches, create, update);
    return true;
}

/// Serves items that are nothing but their key.
template <class Item, class Entry, class Matches, class Create>
bool Synchronise(ReactiveCollection<Item>& items, const OptionalList<Entry>& entries, WhenAbsent whenAbsent,
                 Matches matches, Create create)
{
    return Synchronise(items, entries, whenAbsent, matches, create, [](const Item&, const Entry&) {});
}

template <class Key, class Item, class Entry, class Create, class Update>
bool Synchronise(ReactiveDictionary<Key, Item>& items, const OptionalList<Entry>& entries, WhenAbsent whenAbsent,
                 Key Entry::* key, Create create, Update update)
{
    const std::vector<Entry>* list = UserHelper::EntriesOf(entries, whenAbsent);
    if (!list)
        return false;
    UserHelper::ResumingSearch search;
    for (int i = 0; i < items.Count();)
    {
        const Key held = items.Entries().EntryAt(i).Key;
        if (search.Find(*list, [&](const Entry& entry) { return entry.*key == held; }) < 0)
            items.Remove(held);
        else
            ++i;
    }
    Upsert(items, entries, key, create, update);
    return true;
}
}
