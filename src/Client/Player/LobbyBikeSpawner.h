#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Initializable.h"

namespace Engine
{
class Transform;
}

namespace Game
{
class IPlayer;
class PlayerBike;
class PlayerBikeSkin;
class PlayerCharacter;
class PlayerFactories;

struct LobbyBikeSpawnerParams
{
    Ref<PlayerFactories> Factories;
    /// Whose paint and flag the bike wears.
    Ref<IPlayer> Player;
    /// The bike stands on it, and turns with it.
    Ref<Transform> Anchor;
    /// What its lights face.
    Ref<Transform> Camera;
    bool HasRider = false;
};

/// Puts a bike on show: on the garage's turntable, in a preview, on the stage for stunts. Only the bike of the latest
/// request is placed, and each goes back to its factory once, at the latest when this is disposed.
class LobbyBikeSpawner final : public Initializable<LobbyBikeSpawnerParams>
{
    INITIALIZABLE(LobbyBikeSpawner, LobbyBikeSpawnerParams)

    /// Takes the present bike away at once. The new one is there inside the call, unless its preset is still loading.
    void Spawn(int bikeId);
    void Release();

    /// None until it stands there with its skin, and with its rider if it has one.
    const ReadOnlyProperty<Ref<PlayerBike>>& Bike() const { return _bike; }
    // None while there is no bike.
    Ref<PlayerBikeSkin> Skin() const;
    Ref<PlayerCharacter> Rider() const { return _rider; }

private:
    void Init() override;
    Task<> Create(int bikeId);

    ReactiveProperty<Ref<PlayerBike>> _bike;
    Ref<PlayerCharacter> _rider;
    DisposableSlot _creation;
    DisposableSlot _use;
};
}
