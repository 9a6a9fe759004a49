/*
 * Puts the point of a pursuit at its given place and radius, and changes its state whenever the
 * observer reports whether a mission is active, until its use ends.
 */
#include "Client/Missions/Follow/FollowMissionPoint.h"

#include "Client/Missions/ActiveMissionObserver.h"

namespace Game
{
DESCRIBE_TYPE(FollowMissionPoint, PointInCityBase);

void FollowMissionPoint::Init()
{
    PointInCityBase::Init();
    GetTransform().SetPosition(InputParams().FollowMissionPointData.Position);
    SetRadius(InputParams().FollowMissionPointData.Radius);
    InputParams()
        .ActiveMissionObserver->HasActiveMissionReactive()
        .Subscribe([this](bool isBusy) { ChangeStatePoint(isBusy); })
        .AddTo(Disposables());
}
}
