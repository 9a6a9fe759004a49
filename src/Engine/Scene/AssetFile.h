#pragma once

#include "Engine/Scene/Asset.h"
#include "Engine/Scene/SceneTree.h"

namespace Engine
{
/// What one file brings into being.
struct AssetParts
{
    /// The asset or the template's root; null for a scene.
    Object* Main = nullptr;
    /// The main asset, if it is no template, and those that are written out in place.
    std::vector<std::unique_ptr<Object>> Assets;
    std::vector<SceneTree::Detached> Roots;
};

/// Private to this folder: the text format of docs/assets.md. Errors are thrown as `AssetError`.
namespace AssetFile
{
constexpr std::string_view Extension = ".json";

/// Settings or a template. All objects exist in `parts` before the first reference is followed, which is what lets
/// files refer to each other.
void ReadAsset(const std::string& address, AssetParts& parts);
void ReadScene(const std::string& address, AssetParts& parts);

/// The object itself or, for a scene object, its first component that fits the reference; else null.
Object* Fit(Object& object, const ValueType& reference);
}
}
