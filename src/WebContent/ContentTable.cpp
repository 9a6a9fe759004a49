/*
 * Turns keys into rows through the index and decides what a miss means: null, a logged error with
 * null, or a `ContentError`. The index number of a key is used directly as its row.
 */
#include "WebContent/ContentTable.h"

#include "Engine/Base/Format.h"
#include "Runtime/Log.h"
#include "WebContent/ContentError.h"

namespace Game
{
const void* ContentTable::FindRecord(const ContentKey& key) const
{
    const uint32_t row = _index.Find(key);
    return row == KeyIndex::None ? nullptr : RecordAt(row);
}

// `hasKey` is false for an absent code, which `ToText` would otherwise print as the id "0".
const void* ContentTable::FindRecordOrLog(const ContentKey& key, bool hasKey, const char* caller) const
{
    const void* record = FindRecord(key);
    if (!record)
        Log::Error(NotFound(hasKey ? key.ToText() : ""), nullptr, caller);
    return record;
}

const void* ContentTable::FindRecordOrThrow(const ContentKey& key) const
{
    const void* record = FindRecord(key);
    if (!record)
        throw ContentError(NotFound(key.ToText()));
    return record;
}

const void* ContentTable::FirstRecordOrThrow() const
{
    if (empty())
        throw ContentError("Settings were read before the content was loaded");
    return RecordAt(0);
}

std::string ContentTable::NotFound(std::string_view key) const
{
    return Engine::Format("Id {0} not found in {1}", key, _name);
}
}
