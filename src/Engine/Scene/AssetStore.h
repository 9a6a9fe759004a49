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
    using Parser = std::function<Maker(const std::string& path)>;

    /// The part of loading that any thread can do. It is empty where that failed; loading then tries again, and says
    /// why.
    struct Parsed
    {
        std::optional<std::string> File;
        AssetFile::Documents Documents;
        Maker Make;
        size_t FileSize = 0;
    };

    static AssetStore& Get();
    /// False for a text that would lead out of the asset folders.
    static bool IsAddress(std::string_view text);

    void AddBuiltIn(std::string address, Maker make) { _builtIns.emplace(std::move(address), std::move(make)); }
    void AddFormat(std::string extension, Parser parse) { _formats.emplace(std::move(extension), std::move(parse)); }

    bool Contains(const std::string& address) const;
    bool IsLoaded(const std::string& address) const { return _loaded.contains(address); }
    std::vector<std::string> Addresses() const;
    /// The address that a loaded template's root came from.
    std::optional<std::string> AddressOf(const Object& main) const;

    Parsed Parse(const std::string& address) const;
    /// Loads the asset if it is not loaded. On `AssetError`, nothing that was loaded on the way stays.
    Object& Require(const std::string& address, Parsed* parsed = nullptr);
    void Pin(const std::string& address) { _pinned.insert(address); }
    void Hold(const std::string& address) { _held.insert(address); }
    void Release(const std::string& address) { _held.erase(_held.find(address)); }

    void ReleaseUnused();
    void Clear();

private:
    class Marker;

    void Read(const std::string& address, AssetParts& parts, Parsed parsed) const;
    std::unique_ptr<Asset> Decode(const std::string& file, Maker make) const;
    /// The asset's file below the asset folders, with its extension.
    std::optional<std::string> FileOf(const std::string& address) const;

    std::map<std::string, Maker> _builtIns;
    std::map<std::string, Parser> _formats;
    std::map<std::string, AssetParts> _loaded;
    /// Oldest first, so that a failed load can take back what came after it.
    std::vector<std::string> _loadOrder;
    std::set<std::string> _pinned;
    std::multiset<std::string> _held;
};
}
