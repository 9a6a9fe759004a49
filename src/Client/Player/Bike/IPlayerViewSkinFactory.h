#pragma once

#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Game
{
struct PlayerObjectParams;

/// Where a view gets its skins from. `Kind` is `BikeKind` or `CharacterKind`.
template <class Kind>
class IPlayerViewSkinFactory
{
public:
    /// An initialised skin for that bike or rider, or none. Once the task is cancelled, no skin is handed out for it.
    virtual Task<Ref<typename Kind::Skin>> CreatePlayerViewSkin(PlayerObjectParams owner,
                                                                typename Kind::SkinParams skinParams) = 0;
    virtual void DisposeView(typename Kind::Skin& skin) = 0;

protected:
    ~IPlayerViewSkinFactory() = default;
};
}
