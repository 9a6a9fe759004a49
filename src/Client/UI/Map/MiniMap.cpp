/*
 * Drives a map view from the player's bike and the missions on offer. After each frame FollowBike
 * sets opacity, centre, turn and zoom, and then the still marks are placed anew. New marks,
 * another cell under the rider or a change in the active mission make it choose again which
 * mission is held at the edge. The player may be absent or without a bike, and then the view stays
 * as it is.
 */
#include "Client/UI/Map/MiniMap.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Player/Bike/CameraFollowTarget.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/Map/MapScroller.h"
#include "Client/UI/Map/MapView.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(MiniMap, MapBase, FIELD(_mapView), FIELD(_mapViewRotationAnchor), FIELD(_zoomMinSpeed),
              FIELD(_zoomMaxSpeed), FIELD(_fading), FIELD(_canvasGroup));

void MiniMap::Init()
{
    // In this order, so that marks are placed on a map that has already moved.
    _fader = MiniMapFader(_fading);
    Streams::EveryLateFrame().Subscribe([this] { FollowBike(); }).AddTo(Disposables());
    _mapView->Init({}).AddTo(Disposables());
    Streams::EveryLateFrame()
        .Filter([this] { return GetSceneObject().IsActiveInScene(); })
        .Subscribe([this] { _mapView->UpdateVisibleMarks(); })
        .AddTo(Disposables());

    // Subscribed before MapBase::Init, so that an update during that call would not be missed.
    MarksUpdated()
        .Subscribe([this] {
            _mapView->SetMarks(Marks(), GetVisibleMarks());
            PointOutNearestMission();
        })
        .AddTo(Disposables());
    MapBase::Init();
    const auto cellOfRider = [this, player = Surface().Player] {
        // The watched value is the cell, not the position, so riding about within one cell does
        // not change it. Without a bike it is empty.
        return player && player->Bike().Value() ? std::optional(CellOf(player->WorldPosition())) : std::nullopt;
    };
    Streams::Watch(cellOfRider)
        .Subscribe([this] {
            _mapView->SetVisibleMarks(GetVisibleMarks());
            PointOutNearestMission();
        })
        .AddTo(Disposables());
    if (Surface().Missions)
        Surface()
            .Missions->HasActiveMissionReactive()
            .Subscribe([this] { PointOutNearestMission(); })
            .AddTo(Disposables());
}

void MiniMap::PointOutNearestMission()
{
    using enum MapMarkType;
    MapMarks offers;
    // During a mission the list stays empty, and PointOut then receives an empty handle, which
    // releases the last mark.
    if (!Surface().Missions || !Surface().Missions->HasActiveMission())
        offers = GetMarksOfType({DeliveryMission, FollowMission, StuntMission, FastTrack, BikeDeliveryMission});
    const auto distance = [](const MapMarkHandle& mark) { return mark->DistanceToTarget(); };
    // The check for an empty list is needed, as std::ranges::min must have at least one element.
    _mapView->PointOut(offers.empty() ? MapMarkHandle() : std::ranges::min(offers, {}, distance));
}

void MiniMap::FollowBike()
{
    const Ref<IPlayer> player = Surface().Player;
    const Ref<PlayerBike> bike = player ? player->Bike().Value() : nullptr;
    if (!bike)
        return;
    const BikePhysics& physics = bike->Physics();
    // Before the test for a crash, so that a fade goes on while the map stands still.
    _canvasGroup->SetAlpha(
        _fader.Step(Time::Delta(), physics.TransmissionSpeedKilometersPerHour(), physics.Input().IsSteeringLeft()));
    if (player->IsCrashed().Value())
        return;

    _mapView->ScrollTo(player->WorldPosition(), true);
    const float heading = bike->GetCameraFollowTarget().Target().Rotation().ToEuler().Y;
    // Turning the plane by the heading keeps that direction at the top as the bike turns.
    _mapViewRotationAnchor->SetLocalRotation(Quaternion::FromEuler(0, 0, heading));
    _heading.SetValue(heading);

    MapScroller& scroller = _mapView->ScrollerGrid();
    // With the limits at 120 and 250, a speed of 185 gives 0.5, a zoom halfway between the first
    // and the least.
    const float pace = Math::InverseLerp(_zoomMinSpeed, _zoomMaxSpeed, physics.SpeedKilometersPerHour());
    scroller.ChangeScaleMap(Math::Lerp(scroller.StartZoom(), scroller.MinZoom(), pace));
}
}
