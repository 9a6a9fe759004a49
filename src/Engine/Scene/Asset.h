#pragma once

#include "Engine/Base/ObjectType.h"

#include <stdexcept>

namespace Engine
{
/// An asset or scene that cannot be loaded. The text names the file, the place and what was expected.
class AssetError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// Shared data outside any scene: settings, a material, a mesh, a clip. The catalogue owns what it loads; an asset
/// made by code belongs to its maker. Others hold a `Ref`.
class Asset : public Object
{
    RECORD(Asset)

    /// Empty for an asset made by code or written out inside another file.
    const std::string& Address() const { return _address; }

private:
    friend class AssetStore;

    std::string _address;
};
}
