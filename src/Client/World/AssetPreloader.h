#pragma once

#include "Engine/Scene/Asset.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
class TemplatePool;

struct PrewarmedAssetsParameter
{
    RECORD(PrewarmedAssetsParameter)

    /// The address of a template. It is pooled by the first initialisable component on its root.
    std::string AssetReference;
    /// How many copies shall be ready.
    int Count = 0;
};

class PrewarmedAssetsSettings final : public Asset
{
    OBJECT_TYPE(PrewarmedAssetsSettings)

    std::vector<PrewarmedAssetsParameter> PrewarmedObjects;
};

/// Stocks the pool with what is spawned often, so that its first appearance causes no stutter.
class AssetPreloader final : public Object
{
public:
    /// One entry a frame. An unknown address is passed over; a broken template is logged and costs only its own entry.
    Task<> PreloadAssets(Ref<TemplatePool> templatePool, Ref<const PrewarmedAssetsSettings> settings);

private:
    /// The pool knows a template by its identity, which it would lose if it were released and loaded again.
    DisposableGroup _loads;
};
}
