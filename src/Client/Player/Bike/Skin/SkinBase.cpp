/*
 * Holds what bike and rider skins share: switching their visible objects, and starting the
 * animation controller and the air-time helper for one use. Follow adds both to Disposables(), so
 * they end with that use. The helper is optional, and its readers fall back to an empty stream or
 * 0 without it.
 */
#include "Client/Player/Bike/Skin/SkinBase.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Player/Bike/Physics/TrajectoryInAirHelper.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"

namespace Game
{
DESCRIBE_TYPE(FadeContainer, Component, FIELD(_targets));
DESCRIBE_DERIVED(SkinBase, Component, FIELD(_fadeContainer), FIELD(_bikeAnimationController),
                 FIELD(_trajectoryInAirHelper));

void FadeContainer::SetShown(bool isShown)
{
    for (const Ref<SceneObject>& target : _targets)
        target->SetActive(isShown);
}

void SkinBase::Follow(Ref<BikePhysics> physics, NetworkType networkType)
{
    _bikeAnimationController->Init({physics}).AddTo(Disposables());
    if (networkType == NetworkType::Remote)
        _bikeAnimationController->SpareEffort();
    // Only the own bike's jumps are calculated, and only with physics to read them from.
    if (physics && networkType == NetworkType::Local && _trajectoryInAirHelper)
        _trajectoryInAirHelper->Init({physics}).AddTo(Disposables());
}

void SkinBase::ShowVisual()
{
    _isShowing = true;
    _fadeContainer->Appear();
}

void SkinBase::HideVisual()
{
    _isShowing = false;
    _fadeContainer->Disappear();
}

Observable<StateMoment> SkinBase::StuntFinished() const
{
    return _bikeAnimationController->StuntFinished();
}

Observable<float> SkinBase::InAirCalculatedTime() const
{
    return _trajectoryInAirHelper ? _trajectoryInAirHelper->CalculatedJumpTime() : Observable<float>();
}

float SkinBase::GetTimeInAir() const
{
    return _trajectoryInAirHelper ? _trajectoryInAirHelper->GetTimeInAir() : 0;
}

void SkinBase::Dispose()
{
    // Resets the flag and leaves the fade container alone. ShowVisual switches the targets on
    // whatever the flag says, so the next use does not depend on it.
    _isShowing = false;
    InitializableComponentBase::Dispose();
}
}
