/*
 * Keeps its object active only while the local player is in the garage, and starts the menu
 * provider with its own parameters, then the watcher.
 */
#include "Client/UI/Hud/GarageUiProvider.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/Hud/SettingsUIWatcher.h"

namespace Game
{
DESCRIBE_TYPE(GarageUiProvider, Component, FIELD(_settingsUiProvider), FIELD(_settingsUIWatcher));

void GarageUiProvider::Init()
{
    InputParams()
        .LocalPlayer->UserActiveState()
        .Subscribe([this](UserActiveState place) { GetSceneObject().SetActive(place == UserActiveState::InGarage); })
        .AddTo(Disposables());
    _settingsUiProvider->Init(InputParams()).AddTo(Disposables());
    _settingsUIWatcher->Init({}).AddTo(Disposables());
}
}
