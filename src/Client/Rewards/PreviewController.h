#pragma once

#include "Client/Looks/CustomizationItem.h"
#include "Client/Player/LobbyBikeModel.h"
#include "Client/Player/LobbyBikeSpawner.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class TemplatePool;

struct BikeCustomizationConstructorParams
{
    CustomizationItem Item;
    Ref<IPlayer> Player;
    Ref<PlayerFactories> Factories;
    Ref<Game::LobbyBikeModel> LobbyBikeModel;
};

/// The stage of a preview, "templates/rewards/Stage": a bike that wears one look besides the player's own.
class BikeCustomizationConstructor final : public InitializableComponent<BikeCustomizationConstructorParams>
{
    GAME_COMPONENT(BikeCustomizationConstructor, BikeCustomizationConstructorParams)

private:
    void Init() override;
    void Dress(PlayerBikeSkin& skin) const;

    /// It is turned about its own y axis.
    Ref<Transform> _turntable;
    Ref<Transform> _bikeAnchor;
    Ref<Transform> _camera;

    LobbyBikeSpawner _spawner;
};

struct PreviewControllerParams
{
    Ref<IPlayer> Player;
    Ref<PlayerFactories> Factories;
    Ref<Game::TemplatePool> TemplatePool;
    /// Shows or hides the place where the player is at that moment: the city with its display, or the garage.
    std::function<void(bool isOn)> ToggleEnvironment;
};

/// Puts the stage for previews in place of wherever the player is.
class PreviewController final : public Initializable<PreviewControllerParams>
{
    INITIALIZABLE(PreviewController, PreviewControllerParams)

    /// Degrees.
    static constexpr float BikeInitialAngle = -25;

    /// Shows it until the handle is disposed, or the next preview begins. A colour is shown on the whole bike.
    [[nodiscard]] Disposable ShowPreview(const CustomizationItem& item);
    Game::LobbyBikeModel& LobbyBikeModel() { return _lobbyBikeModel; }

private:
    Game::LobbyBikeModel _lobbyBikeModel;
};
}
