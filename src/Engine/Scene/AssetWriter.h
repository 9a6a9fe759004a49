#pragma once

#include "Engine/Scene/Asset.h"
#include "Engine/Scene/SceneObject.h"

#include <map>

namespace Engine
{
/// Turns objects into the files that the catalogue reads back as equal ones. The same objects give the same bytes.
///
/// Only described fields are written, and only components that have an `OBJECT_TYPE`. An asset that has an address, or
/// that this writer has written, is named by it; any other gets a file of its own below "parts/<address of what refers
/// to it>/". A reference out of the tree and a number that is not finite throw `AssetError`.
class AssetWriter
{
public:
    /// Writes the assets of one kind as bytes, as a constant in a .cpp file. `write` gives none for all other assets.
    struct FileFormat
    {
        FileFormat(std::string extension, std::function<std::optional<std::string>(const Asset&)> write);
    };

    /// `address` is as for `Scene::Load`.
    void WriteScene(const std::string& address, std::span<SceneObject* const> roots);
    void WriteTemplate(const std::string& address, const SceneObject& root);
    /// Settings, a mesh, a terrain's data, a navigation mesh, a texture.
    void WriteAsset(const std::string& address, const Asset& asset);
    /// A file that is no asset, for a reader without a catalogue. `path` has its extension.
    void WriteText(const std::string& path, std::string text) { _files[path] = std::move(text); }

    /// All that was written, by its path below an asset folder.
    const std::map<std::string, std::string>& Files() const { return _files; }
    /// Nothing reaches the disk before this. Throws `std::runtime_error`.
    void SaveTo(const std::string& assetFolder) const;

private:
    class Document;

    std::map<std::string, std::string> _files;
    std::unordered_map<Ref<const Asset>, std::string> _addresses;
};
}
