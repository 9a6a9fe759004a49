/*
 * Swaps the player's surroundings for a stage with a bike that wears the item. `ShowPreview` ends
 * the preview before, takes a stage from the pool and hides the surroundings until that stage is
 * disposed. The stage spawns the bike, follows the shared `YRotation`, and dresses the skin when
 * the spawner reports a bike.
 */
#include "Client/Rewards/PreviewController.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/PlayerFactories.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(BikeCustomizationConstructor, Component, FIELD(_turntable), FIELD(_bikeAnchor), FIELD(_camera));

void BikeCustomizationConstructor::Init()
{
    const Params& given = InputParams();
    given.LobbyBikeModel->YRotation
        .Subscribe([this](float angle) { _turntable->SetLocalRotation(Quaternion::FromEuler(0, angle, 0)); })
        .AddTo(Disposables());
    _spawner.Bike()
        .Subscribe([this] {
            // The spawner can report while there is no skin to dress.
            if (const Ref<PlayerBikeSkin> skin = _spawner.Skin())
                Dress(*skin);
        })
        .AddTo(Disposables());
    _spawner.Init({given.Factories, given.Player, _bikeAnchor, _camera}).AddTo(Disposables());
    _spawner.Spawn(given.Item.BikeId());
}

void BikeCustomizationConstructor::Dress(PlayerBikeSkin& skin) const
{
    using enum CustomizationSlotType;
    const CustomizationItem& item = InputParams().Item;
    if (!IsPaintType(item.CustomizationSlot()))
        return item.SetPreview(skin);
    const PlayerWorld& world = InputParams().Factories->World();
    // A paint item covers one section, so the same `LookId` is put on all three.
    for (const CustomizationSlotType section : {FrontBike, MiddleBike, RearBike})
        CustomizationItem(world.User, *world.Content, item.BikeId(), section, item.LookId()).SetPreview(skin);
}

Disposable PreviewController::ShowPreview(const CustomizationItem& item)
{
    // This must come first: ending the old preview switches the surroundings back on, which would
    // undo the `ToggleEnvironment(false)` below if it happened later.
    Disposables().Clear();
    const Params& given = InputParams();
    // The model outlives each stage and would otherwise keep the angle of the last drag.
    _lobbyBikeModel.YRotation.SetValue(BikeInitialAngle);
    BikeCustomizationConstructor& stage =
        given.TemplatePool->Get(Catalogue::Get<BikeCustomizationConstructor>("templates/rewards/Stage"),
                                {item, given.Player, given.Factories, &_lobbyBikeModel});
    given.ToggleEnvironment(false);
    // Tied to the stage, this runs whether the handle is disposed or the next preview begins.
    Disposable::FromAction([toggle = given.ToggleEnvironment] { toggle(true); }).AddTo(stage.Disposables());
    return stage.AsDisposable().AddTo(Disposables());
}
}
