/*
 * Handles the places of a delivery in the city: the start that shows the bike on offer, the gates
 * that hide as they are hit, and the finish. The start point leads and holds references to the
 * others. Its Init ties its look to the active mission and the tracked marker;
 * ActivateLinkedPoints then opens the route for one ride and leaves the undoing in the caller's
 * group. The observers report hits and the stop, while Route, OfferOf and OriginDirection derive
 * their data from where the points stand.
 */
#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"

#include "Client/City/ZeltGraph.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/Offer/MissionOffer.h"
#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Reactive/Streams.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
DESCRIBE_TYPE(BikeDeliveryMissionCheckpoint, Component, FIELD(_detector));
DESCRIBE_TYPE(BikeDeliveryMissionFinishPoint, PointInCityBase);
DESCRIBE_TYPE(BikeDeliveryMissionStartPoint, PointInCityBase, FIELD(_missionEditorCode), FIELD(_checkpoints),
              FIELD(_finishPoint), FIELD(_originAnchor), FIELD(_bikeViewAnchor), FIELD(_selectedTween),
              FIELD(_unselectedTween));

namespace
{
/// It may have gone with its world.
void SetShown(const Ref<Component>& point, bool isShown)
{
    if (point)
        point->GetSceneObject().SetActive(isShown);
}
}

Observable<> BikeDeliveryMissionCheckpoint::ObserveBikeCollision() const
{
    return _detector->OnBikeEnter().AsUnit();
}

void BikeDeliveryMissionFinishPoint::Init()
{
    PointInCityBase::Init();
    UpdateVisual();
}

void BikeDeliveryMissionStartPoint::Init()
{
    const Params& given = InputParams();
    SetShown(this, true);
    PointInCityBase::Init();
    given.ActiveMissionObserver->HasActiveMissionReactive()
        .Subscribe([this](bool isBusy) { ChangeStatePoint(isBusy); })
        .AddTo(Disposables());
    given.Tracker->TrackedPointCode()
        .Subscribe([this, mission = given.Mission](const MarkerPointTracker::Code& code) {
            // Both the mission and the tracked code may be missing; in either case the point shows
            // as unselected.
            RestartEither(mission && code && mission->Code == *code, _selectedTween, _unselectedTween);
        })
        .AddTo(Disposables());

    if (given.Mission)
    {
        // Copied because the parameters are const and the anchor differs for each point. Without a
        // mission no bike is spawned.
        LobbyBikeSpawnerParams showcase = given.Showcase;
        showcase.Anchor = _bikeViewAnchor;
        _showcase.Init(showcase).AddTo(Disposables());
        _showcase.Spawn(given.Mission->BikeId);
    }
    AtDispose([this] { GetSceneObject().SetActive(false); });
}

BikeDeliveryRoute BikeDeliveryMissionStartPoint::Route() const
{
    return {_originAnchor->Position(), _finishPoint->GetTransform().Position(), static_cast<int>(_checkpoints.size())};
}

Vector3 BikeDeliveryMissionStartPoint::OriginDirection() const
{
    // With the anchor at (5, 2, 9) and the point at (2, 0, 5) this gives (3, 0, 4): the height is
    // dropped and the length is 5, so the result is not a unit vector.
    const Vector3 way = _originAnchor->Position() - GetTransform().Position();
    return {way.X, 0, way.Z};
}

void BikeDeliveryMissionStartPoint::ActivateLinkedPoints(DisposableGroup& run) const
{
    for (const Ref<BikeDeliveryMissionCheckpoint>& checkpoint : _checkpoints)
    {
        SetShown(checkpoint, true);
        // The subscription lives in `run`, so a hit after the ride's end no longer changes the
        // checkpoint.
        checkpoint->ObserveBikeCollision().Subscribe([checkpoint] { SetShown(checkpoint, false); }).AddTo(run);
    }
    SetShown(_finishPoint, true);
    _finishPoint->Init({}).AddTo(run);
    // Clearing `run` also hides the gates that were never hit. The point may have gone with its
    // world by then, hence the check of the reference.
    Disposable::FromAction([self = Ref(this)] {
        if (self)
            self->HideLinkedPoints();
    }).AddTo(run);
}

MissionOffer BikeDeliveryMissionStartPoint::OfferOf(const WebContent::BikeDeliveryMissions& mission,
                                                    int64_t secondsLeft) const
{
    const BikeDeliveryRoute route = Route();
    std::vector<SimpleMapMarker> markers{{SimpleMapMarkerKind::DeliveryStart, route.Origin}};
    // Checkpoints are numbered from 1, in list order.
    for (int number = 0; const Ref<BikeDeliveryMissionCheckpoint>& checkpoint : _checkpoints)
        markers.push_back({SimpleMapMarkerKind::Checkpoint, checkpoint->GetTransform().Position(), ++number});
    markers.push_back({SimpleMapMarkerKind::BikeDeliveryFinish, route.Finish});
    // The map centres on the middle of the box round all markers. With x at 10 for the start, 40
    // for a gate and -20 for the finish, the box runs from -20 to 40 and its centre is at 10.
    Vector3 low = route.Origin;
    Vector3 high = route.Origin;
    for (const SimpleMapMarker& marker : markers)
    {
        low = Min(low, marker.Position);
        high = Max(high, marker.Position);
    }
    return {.Type = MissionType::BikeDelivery,
            .Name = {BikeDeliveryMission::TitleCode},
            .DescriptionCode = BikeDeliveryMission::DescriptionCode,
            .BaseReward = RewardMoney{mission.BaseRewardMoneyCode, mission.BaseRewardMoneyAmount},
            .LifeSeconds = static_cast<int>(secondsLeft),
            .Widgets = {BikeDeliveryMissionWidgetParams{mission.BikeId},
                        BikeDeliveryMissionCheckPointsWidgetParams{route.CheckPointsCount},
                        DurationWidgetParams{mission.DurationSec},
                        BonusRewardSimpleWidgetParams{{mission.BonusRewardMoneyCode, mission.BonusRewardMoneyAmount}}},
            .MapCenter = (low + high) / 2,
            .Markers = std::move(markers)};
}

void BikeDeliveryMissionStartPoint::HideLinkedPoints() const
{
    for (const Ref<BikeDeliveryMissionCheckpoint>& checkpoint : _checkpoints)
        SetShown(checkpoint, false);
    SetShown(_finishPoint, false);
}

Observable<> BikeDeliveryMissionStartPoint::ObserveCheckpointCollection() const
{
    std::vector<Observable<>> entries;
    // `First` lets each checkpoint count once per subscription, so riding through it again adds
    // nothing; three checkpoints give at most three events.
    for (const Ref<BikeDeliveryMissionCheckpoint>& checkpoint : _checkpoints)
        entries.push_back(checkpoint->ObserveBikeCollision().First());
    return Streams::Merge(entries);
}

Observable<> BikeDeliveryMissionStartPoint::ObserveFinishPointReach() const
{
    return _finishPoint->OnBikeStopped().AsUnit();
}

Ref<BikeDeliveryMissionStartPoint> GetBikeDeliveryMissionPoint(const User& user, const Content& content,
                                                               const ZeltGraph& graph)
{
    const std::string& code = user.BikeDeliveryMissions().MissionCode().Value();
    const WebContent::BikeDeliveryMissions* mission = content.BikeDeliveryMissions.Find(code);
    if (!mission)
    {
        Log::Error("BikeDeliveryMissions has no element with missionCode: " + code);
        return nullptr;
    }
    // The user's code finds the record, and the record's editor code finds the point. The first
    // match wins, and no match gives null without a log entry, so callers must check the result.
    for (const Ref<BikeDeliveryMissionStartPoint>& point : graph.BikeDeliveryMissions())
        if (mission->MissionEditorCode == point->MissionEditorCode())
            return point;
    return nullptr;
}
}
