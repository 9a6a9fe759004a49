#pragma once

#include "Client/BikeDeliveryMissions/BikeDeliveryMission.h"
#include "Client/Missions/PointInCity.h"
#include "Client/Player/LobbyBikeSpawner.h"

namespace Game
{
class ActiveMissionObserver;
class BikeColliderDetector;
class Content;
class MarkerPointTracker;
class User;
class ZeltGraph;
struct MissionOffer;

/// A gate that pays a bonus, "templates/missions/BikeDeliveryGate".
class BikeDeliveryMissionCheckpoint final : public Component
{
    OBJECT_TYPE(BikeDeliveryMissionCheckpoint)

    Observable<> ObserveBikeCollision() const;

private:
    Ref<BikeColliderDetector> _detector;
};

/// Where the bike is handed over, "templates/missions/BikeDeliveryFinish".
class BikeDeliveryMissionFinishPoint final : public PointInCity<>
{
    GAME_COMPONENT(BikeDeliveryMissionFinishPoint, Unit)

    CityPointKind Kind() const override { return CityPointKind::BikeDelivery; }

private:
    void Init() override;
};

struct BikeDeliveryMissionStartPointParams
{
    /// The one on offer here; none for a point that the tutorial shows without one.
    const WebContent::BikeDeliveryMissions* Mission = nullptr;
    Ref<MarkerPointTracker> Tracker;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    /// Lacks its anchor, which each point adds.
    LobbyBikeSpawnerParams Showcase;
};

/// A dealer, "templates/missions/BikeDeliveryStart". It is shown, with the bike to deliver, while it is initialised.
/// Its checkpoints and its finish are no children of it, as it is hidden in a run.
class BikeDeliveryMissionStartPoint final : public PointInCity<BikeDeliveryMissionStartPointParams>
{
    GAME_COMPONENT(BikeDeliveryMissionStartPoint, BikeDeliveryMissionStartPointParams)

    CityPointKind Kind() const override { return CityPointKind::BikeDelivery; }
    const std::string& MissionEditorCode() const { return _missionEditorCode; }
    const std::vector<Ref<BikeDeliveryMissionCheckpoint>>& CheckPoints() const { return _checkpoints; }
    BikeDeliveryRoute Route() const;
    /// The way that the lent bike faces; level.
    Vector3 OriginDirection() const;
    /// What is told of a delivery that begins here.
    MissionOffer OfferOf(const WebContent::BikeDeliveryMissions& mission, int64_t secondsLeft) const;

    /// Shows the checkpoints and the finish until `run` is cleared. A checkpoint goes when it is collected.
    void ActivateLinkedPoints(DisposableGroup& run) const;
    void HideLinkedPoints() const;
    Observable<> ObserveCheckpointCollection() const;
    /// Fires when the bike has stopped in the finish.
    Observable<> ObserveFinishPointReach() const;

private:
    void Init() override;

    std::string _missionEditorCode;
    /// May be empty. They count in any order.
    std::vector<Ref<BikeDeliveryMissionCheckpoint>> _checkpoints;
    Ref<BikeDeliveryMissionFinishPoint> _finishPoint;
    /// Where the lent bike is put, facing away from the point.
    Ref<Transform> _originAnchor;
    Ref<Transform> _bikeViewAnchor;
    Ref<TweenAnimation> _selectedTween;
    Ref<TweenAnimation> _unselectedTween;

    LobbyBikeSpawner _showcase;
};

/// The start of the delivery on offer. None if this world lacks it, or if the game data does, which is logged.
Ref<BikeDeliveryMissionStartPoint> GetBikeDeliveryMissionPoint(const User& user, const Content& content,
                                                               const ZeltGraph& graph);
}
