/*
 * Sets up the marker of a delivery's start or of one of its ends. The type of the point's data
 * decides its name, radius and icon, and whether it shows modifiers. `Init` also follows the
 * mission observer for as long as the point lives, to change its state while another mission is
 * busy.
 */
#include "Client/Missions/Delivery/DeliveryMissionPoint.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Widgets/MechanismInfoView.h"
#include "Runtime/Extensions/CollectionExtensions.h"

namespace Game
{
DESCRIBE_TYPE(DeliveryMissionPoint, PointInCityBase, FIELD(_startRadius), FIELD(_endRadius), FIELD(_modifiers),
              FIELD(_timeModifier), FIELD(_fragileModifier), FIELD(_mechanismInfoView));

void DeliveryMissionPoint::Init()
{
    GetSceneObject().SetName(IsStartPoint() ? "DeliveryStart" : "DeliveryEnd");
    GetTransform().SetPosition(Data().Point);
    SetRadius(IsStartPoint() ? _startRadius : _endRadius);
    UpdateModifiers();
    InputParams()
        .ActiveMissionObserver->IsBusyWithOtherThan(MissionId())
        .Subscribe([this](bool isBusy) { ChangeStatePoint(isBusy); })
        .AddTo(Disposables());
}

void DeliveryMissionPoint::UpdateModifiers()
{
    _modifiers->SetActive(IsStartPoint());
    // The mechanism view below is initialised for a start only.
    if (!IsStartPoint())
        return;
    const MissionFlags flags = InputParams().Modifiers;
    _timeModifier->SetActive(HasFlag(flags, MissionFlags::Time));
    // Both degrees of fragility share one icon.
    _fragileModifier->SetActive(HasFlag(flags, MissionFlags::Fragile) || HasFlag(flags, MissionFlags::FragileHard));
    _mechanismInfoView->Init({.MechanismId = InputParams().MechanismId}).AddTo(Disposables());
}

void DeliveryMissionPoint::UpdateIcon()
{
    SetIcon(IsStartPoint() ? VisualSettings().DeliveryStartPointIcon : VisualSettings().DeliveryEndPointIcon);
}
}
