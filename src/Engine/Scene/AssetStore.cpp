/*
 * Keeps the loaded assets by address, fills gaps from built-in makers or files, and drops what
 * nothing reaches any more. `Parse` does the part that needs only `_formats` and the disk, so it
 * can run on a worker while the main loop changes `_loaded`. `Require` takes its result, enters an
 * empty `AssetParts` and lets `Read` fill it, which may call `Require` again for other addresses.
 * `ReleaseUnused` lets a `Marker` follow references from pinned files, held files and scenes, then
 * erases the rest.
 */
#include "Engine/Scene/AssetStore.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Records.h"

#include <filesystem>
#include <unordered_set>

namespace Engine
{
DESCRIBE(Asset);

namespace
{
using Visit = std::function<void(Object&)>;

void VisitTree(SceneObject& object, const Visit& visit)
{
    visit(object);
    visit(object.GetTransform());
    for (const auto& component : object.Components())
        visit(*component);
    for (SceneObject* child : object.Children())
        VisitTree(*child, visit);
}

void VisitParts(const AssetParts& parts, const Visit& visit)
{
    for (const auto& asset : parts.Assets)
        visit(*asset);
    for (const auto& root : parts.Roots)
        VisitTree(*root, visit);
}

std::string ExtensionOf(const std::string& file)
{
    // Without a dot `rfind` gives `npos`, which `min` cuts to the size, so the result is empty;
    // "textures/Wood.png" gives ".png".
    return file.substr(std::min(file.size(), file.rfind('.')));
}
}

/// Finds the files that are still needed, by following described references.
class AssetStore::Marker
{
public:
    explicit Marker(const std::map<std::string, AssetParts>& loaded)
    {
        // The pointers lead into the nodes of `_loaded`, so that map must not lose entries while
        // the marker is in use.
        for (const auto& [address, parts] : loaded)
            VisitParts(parts, [&, file = &parts](Object& object) { _fileOf[&object] = file; });
    }

    void Mark(const AssetParts& parts)
    {
        // Inserted before its references are followed, so two files that refer to each other end
        // the recursion.
        if (_marked.insert(&parts).second)
            VisitParts(parts, _markTargets);
    }

    void Mark(const Scene& scene)
    {
        for (const auto& asset : scene._inlineAssets)
            MarkTargetsOf(*asset);
        for (SceneObject* root : scene.Roots())
            VisitTree(*root, _markTargets);
    }

    bool IsMarked(const AssetParts& parts) const { return _marked.contains(&parts); }

private:
    void MarkTargetsOf(Object& object)
    {
        const ObjectType* type = object.GetType();
        if (!type)
            return;
        // A target from a file keeps that whole file, because its parts are erased together. An
        // asset that no file owns is not the store's to free, but what it refers to must stay;
        // `_madeByCode` makes sure it is followed only once.
        Records::VisitReferences(type->Desc, type->FieldsOf(object), [this](Object& target) {
            if (const auto file = _fileOf.find(&target); file != _fileOf.end())
                Mark(*file->second);
            else if (dynamic_cast<Asset*>(&target) && _madeByCode.insert(&target).second)
                MarkTargetsOf(target);
        });
    }

    const Visit _markTargets = [this](Object& object) { MarkTargetsOf(object); };
    std::unordered_map<const Object*, const AssetParts*> _fileOf;
    std::unordered_set<const AssetParts*> _marked;
    std::unordered_set<const Object*> _madeByCode;
};

AssetStore& AssetStore::Get()
{
    static AssetStore& store = *new AssetStore; // assets end with Loop::Reset, not with the static objects
    return store;
}

bool AssetStore::IsAddress(std::string_view text)
{
    // The test for ".." is on plain text, so "a..b" is refused as well.
    return !text.empty() && !text.starts_with('/') && text.find("..") == text.npos && text.find('\0') == text.npos;
}

bool AssetStore::Contains(const std::string& address) const
{
    // The disk is asked only for an address that is neither loaded nor built in.
    return _loaded.contains(address) || _builtIns.contains(address) || FileOf(address);
}

std::vector<std::string> AssetStore::Addresses() const
{
    // The set sorts, and merges an address that is built in or turns up in several folders or
    // formats.
    std::set<std::string> addresses;
    for (const auto& [address, make] : _builtIns)
        addresses.insert(address);
    for (const std::string& folder : Paths::AssetFolders())
        for (const std::string& file : Files::List(folder))
            if (const auto extension = ExtensionOf(file);
                extension == AssetFile::Extension || _formats.contains(extension))
                addresses.insert(file.substr(0, file.size() - extension.size()));
    return {addresses.begin(), addresses.end()};
}

std::optional<std::string> AssetStore::AddressOf(const Object& main) const
{
    // An entry whose load is still under way may have a null `Main`, which equals no object's
    // address.
    const auto entry = std::ranges::find(_loaded, &main, [](const auto& each) { return each.second.Main; });
    return entry != _loaded.end() ? std::optional(entry->first) : std::nullopt;
}

AssetStore::Parsed AssetStore::Parse(const std::string& address) const
{
    try
    {
        // With no file, or with an empty address, `value` throws and the result is the empty
        // `Parsed`.
        const std::string file = FileOf(address).value();
        const size_t size = std::filesystem::file_size(Paths::Asset(file));
        if (file.ends_with(AssetFile::Extension))
            return {.File = file, .Documents = AssetFile::Parse(address), .FileSize = size};
        return {.File = file, .Make = _formats.at(ExtensionOf(file))(Paths::Asset(file)), .FileSize = size};
    }
    catch (const std::exception&)
    {
        return {};
    }
}

Object& AssetStore::Require(const std::string& address, Parsed* parsed)
{
    // The entry exists before anything is read, so a nested call for the same address finds it.
    // `parts` stays valid through nested loads because a map does not move its nodes.
    const auto [entry, isNew] = _loaded.try_emplace(address);
    AssetParts& parts = entry->second;
    // An entry without `Main` is being made further up the call stack, as when a built-in's maker
    // asks for its own address.
    if (!isNew && !parts.Main)
        throw AssetError("the asset " + address + " needs itself to be made");
    if (!isNew)
        return *parts.Main;

    // If five assets are loaded, this one gets index 5 and those it pulls in get 6 and up; a
    // failure takes all of them back down to five. A pinned one stays in `_loaded`, since
    // `Catalogue::GetAs` has already handed it out.
    const size_t loadedBefore = _loadOrder.size();
    _loadOrder.push_back(address);
    try
    {
        Read(address, parts, parsed ? std::move(*parsed) : Parsed());
    }
    catch (...)
    {
        // Files that were loaded for this one may refer back to it.
        for (; _loadOrder.size() > loadedBefore; _loadOrder.pop_back())
            if (!_pinned.contains(_loadOrder.back()))
                _loaded.erase(_loadOrder.back());
        throw;
    }
    // A template's root is no `Asset` and keeps no address of its own; `AddressOf` searches for it
    // instead.
    if (auto* asset = dynamic_cast<Asset*>(parts.Main))
        asset->_address = address;
    return *parts.Main;
}

void AssetStore::Read(const std::string& address, AssetParts& parts, Parsed parsed) const
{
    // A built-in wins over a file with the same address.
    if (const auto builtIn = _builtIns.find(address); builtIn != _builtIns.end())
    {
        parts.Main = parts.Assets.emplace_back(builtIn->second()).get();
        return;
    }
    const std::optional<std::string> file = parsed.File ? parsed.File : FileOf(address);
    if (!file)
        throw AssetError("there is no file assets/" + address + ".*");
    if (file->ends_with(AssetFile::Extension))
        AssetFile::ReadAsset(address, parts, std::move(parsed.Documents));
    else
        parts.Main = parts.Assets.emplace_back(Decode(*file, std::move(parsed.Make))).get();
}

std::unique_ptr<Asset> AssetStore::Decode(const std::string& file, Maker make) const
{
    try
    {
        // `make` is empty if no worker parsed the file or if parsing failed there. Both steps then
        // run here, so the parser's own error comes out with the file's name.
        return make ? make() : _formats.at(ExtensionOf(file))(Paths::Asset(file))();
    }
    catch (const std::exception& error)
    {
        throw AssetError("assets/" + file + ": " + error.what());
    }
}

std::optional<std::string> AssetStore::FileOf(const std::string& address) const
{
    if (!IsAddress(address))
        return std::nullopt;
    // The text file wins over the other formats, which are tried in the order of their extensions.
    if (const std::string file = address + std::string(AssetFile::Extension); Files::Exists(Paths::Asset(file)))
        return file;
    for (const auto& [extension, decode] : _formats)
        if (Files::Exists(Paths::Asset(address + extension)))
            return address + extension;
    return std::nullopt;
}

void AssetStore::ReleaseUnused()
{
    Marker marker(_loaded);
    for (const auto& [address, parts] : _loaded)
        if (_pinned.contains(address) || _held.contains(address))
            marker.Mark(parts);
    for (const auto& scene : SceneTree::Scenes())
        marker.Mark(*scene);

    std::erase_if(_loaded, [&](const auto& entry) { return !marker.IsMarked(entry.second); });
    // Comes after the erasure from `_loaded`, which it uses to tell which addresses are gone; the
    // order of the rest is kept.
    std::erase_if(_loadOrder, [&](const std::string& address) { return !_loaded.contains(address); });
}

void AssetStore::Clear()
{
    // `_held` stays, because each `CountedLoad` that is still alive takes its own entry out later
    // and `Release` has to find it.
    _pinned.clear();
    _loadOrder.clear();
    _loaded.clear();
}
}
