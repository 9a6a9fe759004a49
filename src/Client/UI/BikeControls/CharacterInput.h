#pragma once

#include "Runtime/InitializableComponent.h"

namespace Game
{
class IPlayer;
class PressableButton;

/// Walks the player's rider by the steering and drive keys, and has the button that mounts the bike again.
class CharacterInput final : public InitializableComponent<Ref<IPlayer>>
{
    GAME_COMPONENT(CharacterInput, Ref<IPlayer>)

private:
    void Init() override;
    void OnFrame() override;
    void Mount() const;

    /// Seen while the rider is on foot.
    Ref<PressableButton> _useBike;
};
}
