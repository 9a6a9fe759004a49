/*
 * Sets the glow of a bike's lamps from its motion and the camera's view. Both public updates
 * reduce their input to a motion, let `Shine` set alpha and size, and then let `Arrange` turn the
 * glows and start the animation for garage or city. Brightness is written as 1 minus its value, so
 * a lower alpha means a stronger light.
 */
#include "Client/Player/Bike/Skin/BikeLights.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/Time.h"
#include "Engine/Rendering/Visuals/Visual.h"

namespace Game
{
DESCRIBE_DERIVED(FxBikeLightsBase, Component, FIELD(_glowMeshRenderer), FIELD(_stateInGarage), FIELD(_stateInCity));
DESCRIBE_TYPE(HeadLightFx, FxBikeLightsBase, FIELD(Size), FIELD(Brightness));
DESCRIBE_TYPE(RearLightFx, FxBikeLightsBase, FIELD(MinSize), FIELD(MaxSize), FIELD(MinBrightness),
              FIELD(MaxValueBrightnessBraking), FIELD(MaxValueBrightnessMove));
DESCRIBE_TYPE(BikeLights, Component, FIELD(_headLights), FIELD(_rearLights), FIELD(_rearLightTransitionSpeed));

namespace
{
constexpr PropertyId AlphaValue = "_AlphaValue";
}

float FxBikeLightsBase::FacingFactor(const Transform& camera) const
{
    // 1 when the camera looks the way the lamp points, 0.5 at 60 degrees, and 0 from a right angle
    // on.
    return Math::Clamp01(Dot(camera.Forward(), GetTransform().Forward()));
}

void FxBikeLightsBase::Face(const Transform* camera)
{
    const Transform& lamp = GetTransform();
    // The glow's forward axis points away from the camera, or along the lamp's own without one.
    const Vector3 away = camera ? lamp.Position() - camera->Position() : lamp.Forward();
    _glowMeshRenderer->GetTransform().SetRotation(Quaternion::LookRotation(away));
}

void FxBikeLightsBase::ChangeStateMesh(States state)
{
    // The state is stored in any case, but an animation restarts only on a change. `None` starts
    // nothing, yet makes the next state count as new.
    if (std::exchange(_state, state) != state && state != States::None)
        RestartEither(state == States::Garage, _stateInGarage, _stateInCity);
}

void FxBikeLightsBase::ChangeLightBrightness(float alpha)
{
    _glowMeshRenderer->Properties.SetFloat(AlphaValue, alpha);
}

float FxBikeLightsBase::Alpha() const
{
    return _glowMeshRenderer->Properties.GetFloat(AlphaValue);
}

void FxBikeLightsBase::ChangeSize(float size)
{
    // The scale is uniform, so comparing one axis is enough to skip a needless write.
    if (GetTransform().LocalScale().X != size)
        GetTransform().SetLocalScale(Vector3::One * size);
}

void BikeLights::UpdateLocalBikeLightsInCity(const Transform& camera, const BikePhysics& physics)
{
    // The brake also drives the bike backwards, and reversing should count as moving, not braking.
    const bool isBraking = physics.IsBraking().Value() && physics.IsMovingForward();
    Shine(camera, isBraking ? Motion::Braking : physics.IsMoving().Value() ? Motion::Moving : Motion::Standing, false);
    Arrange(&camera, FxBikeLightsBase::States::City);
}

void BikeLights::UpdateRemoteAndGarageBikeLights(const Transform& camera, bool isGarage, float velocity)
{
    // Here the sign of the velocity carries the braking: below 0 means brake, about 0 standing.
    // The garage ignores it.
    if (isGarage)
        Shine(camera, Motion::Moving, true);
    else if (velocity < 0)
        Shine(camera, Motion::Braking, false);
    else
        Shine(camera, Math::Approximately(velocity, 0) ? Motion::Standing : Motion::Moving, false);
    // Without a camera the glows keep to their lamps' direction, though the view still counted for
    // their brightness.
    Arrange(nullptr, isGarage ? FxBikeLightsBase::States::Garage : FxBikeLightsBase::States::City);
}

void BikeLights::Shine(const Transform& camera, Motion motion, bool isEased)
{
    for (const Ref<HeadLightFx>& light : _headLights)
    {
        light->ChangeLightBrightness(1 - light->Brightness * light->FacingFactor(camera));
        light->ChangeSize(light->Size);
    }

    // An infinite step reaches the target at once, so only the garage fades.
    const float step = isEased ? _rearLightTransitionSpeed * Time::Delta() : Math::Infinity;
    for (const Ref<RearLightFx>& light : _rearLights)
    {
        // Standing shares the upper limit of braking, and only the size tells the two apart.
        const float top = motion == Motion::Moving ? light->MaxValueBrightnessMove : light->MaxValueBrightnessBraking;
        // With a minimum of 0.2, a top of 1 and a factor of 0.5 the brightness is 0.6 and alpha
        // 0.4.
        const float alpha = 1 - Math::Lerp(light->MinBrightness, top, light->FacingFactor(camera));
        // Size and alpha are members, so a fade goes on from where the last frame left it. The
        // rear lights share them.
        _sizeLight = Math::MoveTowards(_sizeLight, motion == Motion::Braking ? light->MaxSize : light->MinSize, step);
        _valueBrightnessRearLight = Math::MoveTowards(_valueBrightnessRearLight, alpha, step);
        light->ChangeLightBrightness(_valueBrightnessRearLight);
        light->ChangeSize(_sizeLight);
    }
}

void BikeLights::Arrange(const Transform* camera, FxBikeLightsBase::States state)
{
    const auto arrange = [&](const auto& lights) {
        for (const auto& light : lights)
        {
            light->Face(camera);
            light->ChangeStateMesh(state);
        }
    };
    arrange(_headLights);
    arrange(_rearLights);
}
}
