#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Runtime/Game.h"

#include <optional>
#include <string>

namespace Game
{
/// Where the marker handlers keep what the player has seen: a text for each.
class IMarkerStorage
{
public:
    virtual ~IMarkerStorage() = default;

    virtual void SetString(const std::string& key, std::string value) = 0;
    virtual std::optional<std::string> GetString(std::string_view key) const = 0;
    /// Replaces the entries with the stored ones.
    virtual void Load() = 0;
    /// Stores the entries if they differ from what is stored.
    virtual void Save() = 0;
};

/// Keeps all entries in one preference of this device. A value that cannot be read counts as no entries.
class LocalMarkerStorage final : public IMarkerStorage
{
public:
    using Entries = OrderedMap<std::string, std::string>;

    static constexpr std::string_view PreferenceKey = "marker_storage";

    /// Base64 of a JSON object of texts.
    static std::string SerializeStorage(const Entries& storage);
    /// None for the JSON text null; empty for what is neither that nor such an object.
    static std::optional<Entries> DeserializeStorage(std::string_view base64Encoded);

    void SetString(const std::string& key, std::string value) override { _storage[key] = std::move(value); }
    std::optional<std::string> GetString(std::string_view key) const override;
    void Load() override;
    void Save() override;

private:
    Entries _storage;
    /// The entries as of the last load or save, serialised.
    std::string _stored;
};
}
