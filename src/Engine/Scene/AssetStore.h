#pragma once

#include "Engine/Scene/AssetFile.h"

#include <map>
#include <set>

namespace Engine
{
/// Private to this folder: owns the loaded assets and knows where the others come from.
class AssetStore
{
public:
    using Maker = std::function<std::unique_ptr<Asset>()>;
    using Decoder = std::function<std::unique_ptr<Asset>(std::string bytes)>;

    static AssetStore& Get();
    /// False for a text that would lead out of the asset folders.
    static bool IsAddress(std::string_view text);

    void AddBuiltIn(std::string address, Maker make) { _builtIns.emplace(std::move(address), std::move(make)); }
    void AddFormat(std::string extension, Decoder decode) { _formats.emplace(std::move(extension), std::move(decode)); }

    bool Contains(const std::string& address) const;
    std::vector<std::string> Addresses() const;

    /// Loads the asset if it is not loaded. On `AssetError`, nothing that was loaded on the way stays.
    Object& Require(const std::string& address);
    void Pin(const std::string& address) { _pinned.insert(address); }
    void Hold(const std::string& address) { _held.insert(address); }
    void Release(const std::string& address) { _held.erase(_held.find(address)); }

    void ReleaseUnused();
    void Clear();

private:
    class Marker;

    void Read(const std::string& address, AssetParts& parts) const;
    std::unique_ptr<Asset> Decode(const std::string& file) const;
    /// The asset's file below the asset folders, with its extension.
    std::optional<std::string> FileOf(const std::string& address) const;

    std::map<std::string, Maker> _builtIns;
    std::map<std::string, Decoder> _formats;
    std::map<std::string, AssetParts> _loaded;
    /// Oldest first, so that a failed load can take back what came after it.
    std::vector<std::string> _loadOrder;
    std::set<std::string> _pinned;
    std::multiset<std::string> _held;
};
}
