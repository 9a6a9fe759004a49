/*
 * Dresses a point in the city and sizes it. Loading fills in the parts that the template left
 * empty, creation applies the radius, and Init starts the stop detector whose streams are handed
 * on. A change of state picks a colour first and then repaints every part from the visual settings
 * by that colour.
 */
#include "Client/Missions/PointInCity.h"

#include "Client/Player/Bike/BikeStopDetector.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
DESCRIBE_DERIVED(PointInCityBase, Component, FIELD(_visualSettings), FIELD(_pointColor), FIELD(_activeColor),
                 FIELD(_notActiveColor), FIELD(_isCylinderVisible), FIELD(_radius), FIELD(_cylinder), FIELD(_decal),
                 FIELD(_pillar), FIELD(_glow), FIELD(_sign), FIELD(_icon), FIELD(_cylinderVisibleTween),
                 FIELD(_cylinderNotVisibleTween), FIELD(_decalVisibleWithoutCylinderTween), FIELD(_yellowStateTween),
                 FIELD(_grayStateTween), FIELD(_collider), FIELD(_stopDetector));

namespace
{
// A part that the template names is kept. Without the child object the part stays none, which the
// painting below allows for.
template <class T>
void FindIfNone(Ref<T>& part, const SceneObject* object)
{
    if (!part && object)
        part = object->Find<T>();
}

void Paint(const Ref<MeshVisual>& part, Ref<Material> material)
{
    if (part)
        part->SetMaterial(material);
}

/// Its mesh has a radius of 1.
void Widen(const Ref<MeshVisual>& part, float radius)
{
    // The scale is thus the radius itself: 2.5 gives X and Z of 2.5, while Y keeps the height set
    // in the template.
    if (part)
        part->GetTransform().SetLocalScale({radius, part->GetTransform().LocalScale().Y, radius});
}
}

void PointInCityBase::OnLoaded()
{
    const SceneObject& root = GetSceneObject();
    // The collider and the stop detector are used later without a check, so the root must have
    // both unless the template names them.
    FindIfNone(_collider, &root);
    FindIfNone(_stopDetector, &root);
    FindIfNone(_cylinder, root.FindChild("Look/Cylinder"));
    FindIfNone(_decal, root.FindChild("Look/Decal"));
    FindIfNone(_pillar, root.FindChild("Look/Pillar"));
    FindIfNone(_glow, root.FindChild("Look/Sign/Glow"));
    FindIfNone(_sign, root.FindChild("Look/Sign/Board/Disc"));
    FindIfNone(_icon, root.FindChild("Look/Sign/Board/Disc/Icon"));
}

void PointInCityBase::OnCreated()
{
    InitializableComponentBase::OnCreated();
    // Brings the collider and the ring in line with the radius from the template, which until now
    // is only a number in the field.
    SetRadius(_radius);
}

void PointInCityBase::Init()
{
    // Ends with the component's Disposables, so each Init starts the detector anew.
    _stopDetector->Init({}).AddTo(Disposables());
}

const InteractiveAreaVisualSettings& PointInCityBase::VisualSettings() const
{
    // The point's own settings win; the shared ones are looked up at each call and not stored in
    // the field.
    return _visualSettings ? *_visualSettings
                           : *Catalogue::Get<InteractiveAreaVisualSettings>("settings/InteractiveAreaVisualSettings");
}

void PointInCityBase::SetRadius(float radius)
{
    // Needs the collider, so it can only be called once OnLoaded has found it.
    _radius = radius;
    _collider->SetRadius(radius);
    Widen(_cylinder, radius);
    Widen(_decal, radius);
}

Observable<Ref<PlayerBike>> PointInCityBase::OnBikeStopped() const
{
    return _stopDetector->OnBikeStopped();
}

Observable<Ref<PlayerBike>> PointInCityBase::OnBikeExit() const
{
    return _stopDetector->ObserveBikeExit();
}

void PointInCityBase::ChangeStatePoint(bool isActiveMission)
{
    // True means that another mission runs, hence the inactive colour. It is set before
    // UpdateVisual, which reads it.
    _pointColor = isActiveMission ? _notActiveColor : _activeColor;
    RestartEither(isActiveMission, _grayStateTween, _yellowStateTween);
    UpdateVisual();
}

void PointInCityBase::UpdateVisual()
{
    // The cylinder and the icon go through virtual steps, so a derived class can replace either
    // and keep the rest.
    UpdateCylinder();
    Paint(_pillar, VisualSettings().GetPillarMaterialByPointColor(_pointColor));
    Paint(_glow, VisualSettings().GetGlowMaterialByPointColor(_pointColor));
    if (_sign)
        _sign->SetColor(VisualSettings().GetColorByPointColor(_pointColor));
    UpdateIcon();
}

void PointInCityBase::UpdateCylinder()
{
    Paint(_cylinder, VisualSettings().GetCylinderMaterialByPointColor(_pointColor));
    Paint(_decal, VisualSettings().GetDecalMaterialByPointColor(_pointColor));
    if (_cylinder)
        _cylinder->SetEnabled(_isCylinderVisible);
    // Runs at every repaint, even if the visibility is the same as before.
    RestartEither(_isCylinderVisible, _cylinderVisibleTween, _cylinderNotVisibleTween);
}

void PointInCityBase::SetIcon(Ref<Sprite> icon)
{
    if (_icon)
        _icon->SetSprite(icon);
}
}
