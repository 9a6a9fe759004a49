/*
 * Shows a city point while a side task uses it, and lets the bike take it once. Init switches the
 * state and the scene object on, the first touch switches the state off and hides the object after
 * the effect, and disposal resets all of this for the next use.
 */
#include "Client/Missions/Delivery/Mechanisms/MechanismPointView.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/UI/TweenKit/TweenAnimation.h"

namespace Game
{
DESCRIBE_TYPE(MechanismPointView, PointInCityBase, FIELD(_takenEffect), FIELD(_bikeColliderDetector));

void MechanismPointView::OnCreated()
{
    PointInCityBase::OnCreated();
    // If Init has already run, the state is true and the point stays visible.
    if (!_state.Value())
        GetSceneObject().SetActive(false);
}

void MechanismPointView::Init()
{
    PointInCityBase::Init();
    _state.SetValue(true);
    GetSceneObject().SetActive(true);
    UpdateVisual();
    _bikeColliderDetector->OnBikeEnter().First().Subscribe([this] { Take(); }).AddTo(Disposables());
    AtDispose([this] {
        _state.SetValue(false);
        GetSceneObject().SetActive(false);
        _takenEffect->Rewind();
    });
}

void MechanismPointView::Take()
{
    _state.SetValue(false);
    RestartAsObservable(_takenEffect).Subscribe([this] { GetSceneObject().SetActive(false); }).AddTo(Disposables());
    _activated.Execute();
}

void MechanismPointView::UpdateCylinder()
{
    PointInCityBase::UpdateCylinder();
    RestartSafe(DecalVisibleWithoutCylinderTween());
}

void MechanismPointView::UpdateIcon()
{
    const bool isHeating = Type() == MechanismPointType::Heating;
    SetIcon(isHeating ? VisualSettings().HeatingIcon : VisualSettings().InterestIcon);
}
}
