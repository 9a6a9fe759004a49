#include "Workshop/Yards/OfflineRide.h"

#include "Client/CameraSystem/WorldCamera.h"
#include "Client/Player/Bike/Effects/Skidmarks.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/BikePreset.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/Instantiate.h"

namespace Game
{
DESCRIBE_TYPE(OfflineRide, Component, FIELD(_worldCamera), FIELD(_hud), FIELD(_skidmarks));

namespace
{
/// It waits inactive for its view.
template <class Skin>
Skin* CopySkin(const Skin& original, Ref<AnimatorController> animations, SceneObject& parent)
{
    Skin& skin = Instantiate(original, {.Parent = &parent, .IsActive = false});
    skin.GetBikeAnimationController().SetAnimatorOverrideController(animations);
    return &skin;
}
}

void OfflineRide::Init()
{
    OfflinePlayer& player = _player.emplace(PlayerWorld{.SpacialMap = &_spacialMap,
                                                        .Camera = &_worldCamera->GetCamera()->GetTransform(),
                                                        .LocalSkidmarks = _skidmarks});
    player.SetUserActiveState(UserActiveState::InCity);
    _respawner.Init(CustomRespawnerParams::Collect(&player, {InputParams().Position, InputParams().Rotation}))
        .AddTo(Disposables());
    _resetter.Init({.Player = &player, .CustomRespawner = &_respawner}).AddTo(Disposables());
    _worldCamera->Init({.Player = &player}).AddTo(Disposables());
    _hud->Init({&player, _worldCamera, &_resetter}).AddTo(Disposables());
    AtDispose([this] { RemoveBike(); });
}

BikePhysicsInputHandler& OfflineRide::PhysicsInputHandler() const
{
    return _hud->PhysicsInputHandler();
}

BikeInputUi& OfflineRide::Controls() const
{
    return _hud->BikeInputUi();
}

void OfflineRide::ChangeBike(const BikePreset& preset)
{
    RemoveBike();
    SceneObject& copies = SceneObject::Create("Player", &GetSceneObject());
    _copies = &copies;
    _player->InitPlayer(
        {&Instantiate(*preset.BikeTemplate(), {.Parent = &copies}),
         CopySkin(*preset.BikeSkinTemplate(), preset.BikeAnimationOverrides(), copies)},
        {&Instantiate(*preset.CharacterTemplate(), {.Parent = &copies}),
         CopySkin(*preset.CharacterSkinTemplate(GenderType::Male), preset.CharacterAnimationOverrides(), copies)});
}

void OfflineRide::RemoveBike()
{
    if (const Ref<PlayerCharacter> rider = _player->Character().Value())
        rider->ResetState(); // a ragdoll is not below the copies
    _player->Dispose();
    if (_copies)
        _copies->DestroyImmediate();
}
}
