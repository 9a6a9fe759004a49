#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/Game.h"

namespace Game
{
class Content;
class IPlayer;
class NitroRuntimeModel;
class PlayerBikeSkin;
class UserNitroCustomization;

/// The looks of a bike's nitro, by their ids in the game data.
struct NitroLooks
{
    static NitroLooks EquippedOn(int bikeId, const UserNitroCustomization& looks);

    /// An id that the game does not know gives white, or no trace.
    void ShowOn(PlayerBikeSkin& skin, const Content& content) const;

    int FireColorId = 0;
    int TraceShapeId = 0;
    int TraceColorId = 0;
};

/// Shows nitro on whichever skin a player's bike has, for as long as the handle lives.
namespace NitroVfxRuntime
{
/// It also tells the room the looks, and when nitro burns.
[[nodiscard]] Disposable ShowLocal(Ref<IPlayer> player, const NitroRuntimeModel& model, const Content& content,
                                   const UserNitroCustomization& looks);
/// A bike that has no nitro in the game data shows none, whatever its rider sends.
[[nodiscard]] Disposable ShowRemote(Ref<IPlayer> player, const Content& content);
}
}
