/*
 * Tells whether the rider is near a jump check, and ties each area of the check to its reward sign
 * and its bike detector.
 */
#include "Client/Stunts/Checks/JumpCheckSceneContent.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/Stunts/Checks/RewardSign.h"
#include "Engine/Base/Format.h"
#include "Runtime/Log.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
DESCRIBE_TYPE(JumpCheckSceneContent, Component, FIELD(_code), FIELD(_activeRadiusUnits), FIELD(_geometricCenterAnchor));
DESCRIBE_TYPE(JumpCheckAreaSceneContent, Component, FIELD(_check), FIELD(_order), FIELD(_detector), FIELD(_sign));

void JumpCheckSceneContent::RefreshTriggerState(Vector3 position)
{
    const Transform& center = _geometricCenterAnchor ? *_geometricCenterAnchor : GetTransform();
    // Exactly at the radius counts as outside, so with the default radius of 0 nobody is ever
    // near.
    _triggerState.SetValue(Distance(center.Position(), position) < _activeRadiusUnits);
}

void JumpCheckAreaSceneContent::Init()
{
    const WebContent::JumpCheckAreas* area = PlayerRules::FindJumpArea(*Client().Content, JumpCheckCode(), _order);
    // Without content for this code and order the sign is left uninitialised, though OnBikeEntered
    // still reports bikes.
    if (!area)
        return Log::Error(Format("JumpCheckArea with code {0} and order {1} not found", JumpCheckCode(), _order));
    _sign->Init(InputParams()).AddTo(Disposables());
    _sign->Show({area->RewardMoneyCode, area->RewardMoneyAmount});
}

Observable<> JumpCheckAreaSceneContent::OnBikeEntered() const
{
    return _detector->OnBikeEnter().AsUnit();
}
}
