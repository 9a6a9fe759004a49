#pragma once

#include "Engine/Base/Json.h"
#include "Engine/Scene/Asset.h"
#include "Engine/Scene/SceneTree.h"

#include <map>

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

/// Parsed files by their addresses.
using Documents = std::map<std::string, Json>;
/// A file and the templates that are laid into it; callable from any thread. One that cannot be parsed is left out,
/// so that reading finds the error at its place.
Documents Parse(const std::string& address);

/// Settings or a template. All objects exist in `parts` before the first reference is followed, which is what lets
/// files refer to each other.
void ReadAsset(const std::string& address, AssetParts& parts, Documents parsed = {});
void ReadScene(const std::string& address, AssetParts& parts, Documents parsed = {});

/// The object itself or, for a scene object, its first component that fits the reference; else null.
Object* Fit(Object& object, const ValueType& reference);
}
}
