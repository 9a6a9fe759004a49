#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Runtime/Made.h"

namespace Game
{
class BikeEmoticonsUi;
class BikeInputUi;
class BikeMonitor;
class BikePhysicsInputHandler;
class BikeResetCounter;
class BikeSpeedometerUi;
class IBikeResetter;
class IPlayer;
class PlayerBike;
class TweenAnimation;
class WorldCamera;

struct BikeUiProviderParams
{
    Ref<IPlayer> LocalPlayer;
    Ref<Game::WorldCamera> WorldCamera;
    Ref<IBikeResetter> Resetter;
    /// Silent where there is no nitro.
    Observable<bool> IsNitroActive;
};

/// The part of the display that rides the bike, "templates/hud/Bike": controls, speedometer and the emoticon button.
/// It works without the client's services too, as in a yard.
class BikeUiProvider final : public ClientInitializableComponent<BikeUiProviderParams>
{
    GAME_COMPONENT(BikeUiProvider, BikeUiProviderParams)

    BikeUiProvider();
    ~BikeUiProvider() override;

    Game::BikeInputUi& BikeInputUi() const { return *_bikeInputUi; }
    Game::BikeMonitor& BikeMonitor() const { return *_bikeMonitor; }
    BikeResetCounter& ResetCounter() const { return *_resetCounter; }
    /// Exists while this is initialised.
    BikePhysicsInputHandler& PhysicsInputHandler() const;
    Ref<IBikeResetter> Resetter() const { return InputParams().Resetter; }

    /// During an event the way back to the garage is not offered.
    void RefreshStateButtons(bool isActiveEvent) const;

private:
    void Init() override;
    void OnBikeChanged(Ref<PlayerBike> bike);

    Ref<Game::BikeInputUi> _bikeInputUi;
    Ref<Game::BikeMonitor> _bikeMonitor;
    Ref<BikeSpeedometerUi> _bikeSpeedometerUi;
    Ref<BikeEmoticonsUi> _bikeEmoticonsUi;
    Ref<BikeResetCounter> _resetCounter;
    Ref<TweenAnimation> _notEventTween;
    Ref<TweenAnimation> _eventTween;

    Made<BikePhysicsInputHandler> _physicsInputHandler;
    DisposableGroup _bikeUiSubscriptions;
};
}
