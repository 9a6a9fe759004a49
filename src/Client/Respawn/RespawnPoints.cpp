#include "Client/Respawn/RespawnPoints.h"

#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(RespawnPoint, Component, FIELD(_anchor), FIELD(_pointType), FIELD(_tag));
DESCRIBE_TYPE(RespawnDetector, Component, FIELD(_pointType), FIELD(_detector), FIELD(_anchor));
DESCRIBE_TYPE(RaceAreaRespawnPoints, Component, FIELD(_bikeColliderDetector), FIELD(_respawnPoints));

RespawnPointData RespawnPoint::GetRespawnPointData() const
{
    const Transform& anchor = _anchor ? *_anchor : GetTransform();
    return {{anchor.Position(), anchor.Rotation()}, _pointType, _tag};
}

Observable<> RespawnDetector::BikeInteracted() const
{
    return (_detector ? _detector : Ref(GetSceneObject().Find<BikeColliderDetector>()))->OnBikeEnter().AsUnit();
}

Observable<> RaceAreaRespawnPoints::BikeEntered() const
{
    return _bikeColliderDetector->OnBikeEnter().AsUnit();
}

void RaceAreaRespawnPoints::SetPointsShown(bool areShown) const
{
    for (const Ref<RespawnPoint>& point : _respawnPoints)
        point->GetSceneObject().SetActive(areShown);
}
}
