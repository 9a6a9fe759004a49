/*
 * Sets up the bike's part of the display and ties each piece to the right lifetime. Controls,
 * reset counter and emoticon button last as long as this component is initialised, while monitor
 * and speedometer last only as long as the current bike and are set up anew for the next one.
 */
#include "Client/UI/BikeControls/BikeUiProvider.h"

#include "Client/Player/Bike/BikePhysicsInputHandler.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/BikeControls/BikeEmoticonsUi.h"
#include "Client/UI/BikeControls/BikeInputUi.h"
#include "Client/UI/BikeControls/BikeMonitor.h"
#include "Client/UI/BikeControls/BikeResetCounter.h"
#include "Client/UI/BikeControls/BikeSpeedometerUi.h"

namespace Game
{
DESCRIBE_TYPE(BikeUiProvider, Component, FIELD(_bikeInputUi), FIELD(_bikeMonitor), FIELD(_bikeSpeedometerUi),
              FIELD(_bikeEmoticonsUi), FIELD(_resetCounter), FIELD(_notEventTween), FIELD(_eventTween));

// Defined here because the header only forward declares the input handler, and destroying the
// member that holds it needs the full type.
BikeUiProvider::BikeUiProvider() = default;
BikeUiProvider::~BikeUiProvider() = default;

void BikeUiProvider::Init()
{
    const Params& params = InputParams();
    RefreshStateButtons(false);
    // The handler touches only the monitor and the speedometer, so it may run before the controls
    // below are set up.
    params.LocalPlayer->Bike().Subscribe([this](Ref<PlayerBike> bike) { OnBikeChanged(bike); }).AddTo(Disposables());
    AtDispose([this] {
        _bikeUiSubscriptions.Clear();
        _physicsInputHandler.Clear();
    });

    _bikeInputUi->Init({params.LocalPlayer, params.WorldCamera}).AddTo(Disposables());
    // Comes after the panel's `Init`, which makes the controls that the handler is given access
    // to.
    _physicsInputHandler.Make(_bikeInputUi, *params.LocalPlayer, params.Resetter);
    _resetCounter->Init({}).AddTo(Disposables());
    // The picker asks the user which emoticons are available, so without a user the button is not
    // set up.
    if (Client().User)
        _bikeEmoticonsUi->Init({params.LocalPlayer}).AddTo(Disposables());
}

void BikeUiProvider::OnBikeChanged(Ref<PlayerBike> bike)
{
    // Cleared first, so that the monitor and speedometer let go of the old bike's physics before
    // they get the new; with no bike they stay uninitialised.
    _bikeUiSubscriptions.Clear();
    if (!bike)
        return;
    _bikeMonitor->Init(&bike->Physics()).AddTo(_bikeUiSubscriptions);
    _bikeSpeedometerUi->Init({&bike->Physics(), InputParams().IsNitroActive}).AddTo(_bikeUiSubscriptions);
}

BikePhysicsInputHandler& BikeUiProvider::PhysicsInputHandler() const
{
    return *_physicsInputHandler;
}

void BikeUiProvider::RefreshStateButtons(bool isActiveEvent) const
{
    RestartEither(isActiveEvent, _eventTween, _notEventTween);
}
}
