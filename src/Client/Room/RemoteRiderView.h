#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Label;
}

namespace Game
{
class NetworkPlayer;
class ShapeBike;

struct RemoteRiderViewParams
{
    Ref<NetworkPlayer> Player;
};

/// One other player, seen while that player is in the city and has said where. Looks only: nothing collides with it.
class RemoteRiderView final : public InitializableComponent<RemoteRiderViewParams>
{
    GAME_COMPONENT(RemoteRiderView, RemoteRiderViewParams)

    bool IsShown() const;

private:
    void OnCreated() override;
    void Init() override;
    void OnLateFrame() override;
    void Follow(const Transform& target, bool jumps);
    void TurnNameToCamera();

    Ref<ShapeBike> _bike;
    Ref<Transform> _nameTag;
    Ref<Label> _name;
    /// Metres from the camera between which the name keeps its size on the screen.
    float _nameNear = 6;
    float _nameFar = 45;
    /// Metres beyond which only the name is drawn: the bike would cost all its triangles for a few pixels.
    float _bikeFar = 110;
};
}
