/*
 * Prepares a bike model for one use and hands posture, paint, flag and nitro on to its parts. Init
 * starts the effects that suit the network type, gathers and paints the visuals, and then lets the
 * skin follow the physics. At dispose the posture goes back to rest and the nitro is switched off,
 * so the next use finds a neutral model.
 */
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"

#include "Client/Player/Bike/Effects/BikeDamageFx.h"
#include "Client/Player/Bike/Skin/BikeFlagView.h"
#include "Client/Player/Bike/Skin/BikeLights.h"
#include "Client/Player/Bike/Skin/EmoticonMesh.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Game
{
DESCRIBE(BikeIkSettings, FIELD(LeftHandle), FIELD(RightHandle), FIELD(LeftFoot), FIELD(RightFoot), FIELD(Pelvis),
         FIELD(Ground));
DESCRIBE_TYPE(PlayerBikeSkin, SkinBase, FIELD(_factoryPaint), FIELD(_rootPoint), FIELD(_steerAxle), FIELD(_forkSlider),
              FIELD(_frontWheelMesh), FIELD(_rearSuspension), FIELD(_rearWheelMesh), FIELD(_cargoContainer),
              FIELD(_nitroAnchors), FIELD(_ikSettings), FIELD(_cityEffects), FIELD(_localEffects),
              FIELD(_cargoDocDamageFx), FIELD(_cargoFoodDamageFx), FIELD(_cargoBoxDamageFx), FIELD(_emoticonMesh),
              FIELD(_bikeLights), FIELD(_flag), FIELD(_nitroVfxController));

namespace
{
/// In km/h. A flag that is on show shall be seen, and so it does not hang.
constexpr float BreezeOnShow = 40;
}

void PlayerBikeSkin::Init()
{
    // Ends whatever an earlier Init set up, so nothing runs twice.
    Disposables().Clear();
    const auto& [networkType, physics] = InputParams();
    // The own bike passes both checks and runs both lists, a remote one only the city's. In the
    // garage, or without physics, neither starts.
    if (physics && networkType != NetworkType::Garage)
        StartEffects(_cityEffects);
    if (physics && networkType == NetworkType::Local)
        StartEffects(_localEffects);
    if (_flag)
    {
        // In the garage the flag gets no physics even if there is some, and keeps the fixed breeze
        // instead.
        _flag->Init({networkType == NetworkType::Garage ? nullptr : physics}).AddTo(Disposables());
        _flag->SetSpeed(networkType == NetworkType::Garage ? BreezeOnShow : 0);
    }
    // Has to precede the colours, which reach only the visuals gathered here. Inactive parts are
    // included, so that they have the right paint when they are switched on.
    _bikeMaterials.UpdateMaterials(GetSceneObject().FindAllBelow<Visual>(Inactive::Include));
    SetFrontPartsColor(_factoryPaint);
    SetMiddlePartsColor(_factoryPaint);
    SetRearPartsColor(_factoryPaint);
    Follow(physics, networkType);

    AtDispose([this] {
        ShowPosture({});
        UpdateNitroIntensity(false);
        _bikeMaterials.Dispose();
        if (_emoticonMesh)
            _emoticonMesh->Hide();
    });
}

// A skin may go down with its scene while it is in use.
void PlayerBikeSkin::OnDestroyed()
{
    // The callback is taken off before Dispose, so that it is not called for a skin that is being
    // destroyed.
    SetOnDispose(nullptr);
    Dispose();
    SkinBase::OnDestroyed();
}

void PlayerBikeSkin::StartEffects(const std::vector<Ref<BikeFx>>& effects)
{
    for (const Ref<BikeFx>& effect : effects)
        effect->Init({InputParams().Physics}).AddTo(Disposables());
}

void PlayerBikeSkin::ShowPosture(const BikePosture& posture)
{
    _steerAxle->SetLocalRotation(Quaternion::FromAngleAxis(posture.Steering, Vector3::Up));
    // The fork is raked, so it slides farther than the hub rises.
    const float steepness = (_steerAxle->Parent()->LocalRotation() * Vector3::Up).Y;
    // The divisor is the cosine of the rake, read from the parent's own rotation. At 25 degrees it
    // is about 0.906, so a hub that rises 0.09 slides the fork by about 0.099.
    _forkSlider->SetLocalPosition(Vector3::Up * (posture.FrontTravel.Y / steepness));
    _frontWheelMesh->SetLocalRotation(posture.FrontSpin);

    // The wheel sits behind the pivot, at a negative z, so the minus gives the arm's length. A
    // rise of 0.05 on an arm of 0.5 makes about 5.7 degrees.
    const float swing = std::atan2(posture.RearTravel.Y, -_rearWheelMesh->LocalPosition().Z);
    _rearSuspension->SetLocalRotation(Quaternion::FromAngleAxis(Math::Degrees(swing), Vector3::Right));
    _rearWheelMesh->SetLocalRotation(posture.RearSpin);
}

void PlayerBikeSkin::ChangeFlagEnabledState(bool isEnabled)
{
    if (_flag)
        _flag->SetEnabledState(isEnabled);
}

void PlayerBikeSkin::SetFlag(Ref<Sprite> picture)
{
    ChangeFlagEnabledState(true);
    if (_flag)
        _flag->SetFlag(picture);
}

void PlayerBikeSkin::UpdateNitroVisual(Color fireColor, const std::string& traceShape, Color traceColor)
{
    if (!_nitroVfxController)
        return;
    _nitroVfxController->UpdateFire(fireColor);
    _nitroVfxController->UpdateShape(traceShape, traceColor);
}

void PlayerBikeSkin::UpdateNitroIntensity(bool isActive)
{
    if (_nitroVfxController)
        _nitroVfxController->SetIntensity(isActive);
}

void PlayerBikeSkin::UpdateNitroDirection(int direction)
{
    if (_nitroVfxController)
        _nitroVfxController->SetDirection(direction);
}

void PlayerBikeSkin::UpdateNitroVelocity(Vector3 velocity)
{
    if (_nitroVfxController)
        _nitroVfxController->SetVelocity(velocity);
}
}
