/*
 * Keeps the handlers' texts in memory and moves them to and from a single device preference. Load
 * must run before GetString can give stored values, and SetString reaches the device only with the
 * next Save.
 */
#include "Client/Markers/MarkerStorage.h"

#include "Engine/Base/Json.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/Encoding.h"

namespace Game
{
std::string LocalMarkerStorage::SerializeStorage(const Entries& storage)
{
    Json object = Json::Object();
    for (const auto& [key, value] : storage)
        object.Add(key, value);
    return Encoding::ToBase64(object.ToText());
}

std::optional<LocalMarkerStorage::Entries> LocalMarkerStorage::DeserializeStorage(std::string_view base64Encoded)
{
    try
    {
        const Json object = Json::Parse(Encoding::FromBase64(base64Encoded).value_or(""));
        if (object.IsNull())
            return std::nullopt;
        Entries storage;
        for (const Json& member : object.Members())
            storage[member.Name()] = member.AsText();
        return storage;
    }
    catch (const JsonError&)
    {
        return Entries();
    }
}

std::optional<std::string> LocalMarkerStorage::GetString(std::string_view key) const
{
    const std::string* value = _storage.Find(key);
    return value ? std::optional(*value) : std::nullopt;
}

void LocalMarkerStorage::Load()
{
    // A stored JSON null yields nothing here and leaves the present entries in place, while
    // unreadable text empties them.
    if (std::optional<Entries> stored = DeserializeStorage(Preferences::GetString(PreferenceKey)))
        _storage = std::move(*stored);
    // Serialised afresh, not taken from the preference, so that Save compares two texts made the
    // same way.
    _stored = SerializeStorage(_storage);
}

void LocalMarkerStorage::Save()
{
    const std::string serialized = SerializeStorage(_storage);
    // The exchange remembers the new text and returns the old one, so an unchanged storage costs
    // no write.
    if (std::exchange(_stored, serialized) != serialized)
        Preferences::SetString(PreferenceKey, serialized);
}
}
