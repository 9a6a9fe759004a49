/*
 * Chooses where a bike is to stand and puts it there. Init copies the collected points, lays a
 * grid over them and gives each new bike the place of the one before. Respawns to the road or to a
 * type of point find a near point, let BestPointAround weigh it against others and end in Respawn,
 * which consults FreePlaces when there is a room and keeps looking for a few seconds after. The
 * active flags in `_points` matter only to the search by type.
 */
#include "Client/Respawn/CustomRespawner.h"

#include "Client/City/CitySpots.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Respawn/FreePlaces.h"
#include "Engine/Base/Text.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Scene.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
/// After a respawn, in which those who have come to the same place at the same time hear of each other.
constexpr float SecondsToMeet = 3;
constexpr float SecondsBetweenLooks = 0.1f;

// Metres by which another point may be further away, if the bike then stands the right way round, has not been carried
// past what lay before it, or is seen.
constexpr float DetourForADirection = 25;
constexpr float DetourForFairness = 40;
constexpr float DetourForAView = 40;
/// Metres that a crash may carry the bike ahead.
constexpr float FairGain = 1.5f;

/// The earliest of the nearest, or null.
template <class Accepts>
const RespawnPointData* Nearest(const std::vector<RespawnPointData>& points, Vector3 position, Accepts accepts)
{
    // Squared distances have the same order as the distances themselves, and only the order is
    // needed.
    const RespawnPointData* nearest = nullptr;
    float least = Math::Infinity;
    for (const RespawnPointData& point : points)
    {
        const float distance = (point.Position() - position).LengthSquared();
        if (accepts(point) && (!nearest || distance < least))
        {
            nearest = &point;
            least = distance;
        }
    }
    return nearest;
}

/// Where the bike is, standing level.
RespawnPointData::AnchorData Upright(const PlayerBike& bike)
{
    const RigidBody& body = bike.Physics().Rigidbody();
    const Vector3 ahead = body.Rotation() * Vector3::Forward;
    // Only the turn about the vertical is kept: facing (1, 0, 0) gives atan2(1, 0), which is 90
    // degrees. A bike that lies on its side thus stands up facing the same way.
    return {body.Position(), Quaternion::FromEuler(0, Math::Degrees(std::atan2(ahead.X, ahead.Z)), 0)};
}
}

CustomRespawnerParams CustomRespawnerParams::Collect(Ref<IPlayer> player, const RespawnPointData::AnchorData& start)
{
    using Type = RespawnPointData::PointType;
    std::vector<RespawnPointData> points;
    if (const Ref<CitySpots> city = Scene::FindAnywhere<CitySpots>())
        for (const CityPose& pose : city->RespawnPoints)
            points.push_back({{pose.Position, pose.Rotation()}});
    for (const Ref<RespawnPoint>& point : Scene::FindAllAnywhere<RespawnPoint>(Inactive::Include))
        points.push_back(point->GetRespawnPointData());
    // The start stands in for the tutorial's point when the scenes have none, so a search for that
    // type finds one either way.
    const bool hasTutorialPoint = std::ranges::count(points, Type::Tutorial, &RespawnPointData::Type) > 0;
    points.push_back({start, hasTutorialPoint ? Type::Start : Type::Tutorial});
    return {player, start, std::move(points), Scene::FindAllAnywhere<RespawnDetector>(Inactive::Include),
            Scene::FindAllAnywhere<RaceAreaRespawnPoints>(Inactive::Include)};
}

void CustomRespawner::Init()
{
    const Params& params = InputParams();
    _points = params.Points;
    // The grid is built from `_points`, which therefore has to be filled first.
    _grid = DynamicViewGrid<RespawnPointData>(params.Grid, _points);
    // The bike and the place are set before the subscription below, because its handler reads
    // both.
    _bike = nullptr;
    _placeOfNextBike = params.Start;
    params.Player->Bike().Subscribe([this](Ref<PlayerBike> bike) { OnBikeChanged(bike); }).AddTo(Disposables());

    for (const Ref<RespawnDetector>& detector : params.Detectors)
        if (detector->Type() == PointType::Basic)
            detector->BikeInteracted()
                .Subscribe([this, detector] { RespawnToClosestRoad(RespawnReason, detector->Anchor().Position()); })
                .AddTo(Disposables());

    ShowPointsOf(nullptr);
    for (const Ref<RaceAreaRespawnPoints>& area : params.RaceAreas)
        area->BikeEntered().Subscribe([this, area] { ShowPointsOf(area); }).AddTo(Disposables());
    // The slot is not among the Disposables; left alone, its stream could still respawn the player
    // after this object is disposed of.
    AtDispose([this] { _steppingAside.Clear(); });
}

// A bike comes from the pool, and stands wherever its last owner left it.
void CustomRespawner::OnBikeChanged(Ref<PlayerBike> bike)
{
    // The old bike's pose is kept for the next one. If null comes between two bikes, the second
    // exchange returns null and the stored place stays as it was.
    if (const Ref<PlayerBike> before = std::exchange(_bike, bike))
        _placeOfNextBike = Upright(*before);
    if (bike)
        bike->Physics().ResetState(_placeOfNextBike.Position, _placeOfNextBike.Rotation);
}

void CustomRespawner::ShowPointsOf(Ref<RaceAreaRespawnPoints> shown) const
{
    // Hiding them all first leaves at most one area's points in view, and none when `shown` is
    // null.
    for (const Ref<RaceAreaRespawnPoints>& area : InputParams().RaceAreas)
        area->SetPointsShown(false);
    if (shown)
        shown->SetPointsShown(true);
}

const RespawnPointData* CustomRespawner::GetClosestRespawnPoint(Vector3 position) const
{
    const auto any = [](const RespawnPointData&) { return true; };
    // The loop returns with its first cell, and the whole list is searched if the grid yields
    // none. A nearer point in another cell can still win in BestPointAround, which goes through
    // the full list.
    const int border = InputParams().Grid.BorderCellsCount();
    for (const auto& cell : _grid.GetNeighbourCells(_grid.ToGridIndex(position), border, 0))
        return Nearest(cell.DynamicViews, position, any);
    return Nearest(_points, position, any);
}

const RespawnPointData* CustomRespawner::GetRespawnPoint(PointType type) const
{
    const auto first = std::ranges::find(_points, type, &RespawnPointData::Type);
    // An inactive point is returned too. The pointer leads into `_points`, so it must not be kept
    // beyond the next Init.
    return first == _points.end() ? nullptr : &*first;
}

void CustomRespawner::Respawn(Vector3 position, Quaternion rotation, const std::string& reason)
{
    const Ref<RealtimeClient> room = InputParams().Room;
    const Vector3 place = room ? FreePlaces::At(position, rotation, *room) : position;
    // This is noted before the reset, as the answer may change while the looks below go on.
    const bool isUnaware = room && !FreePlaces::KnowsOthers(*room);
    InputParams().Player->Reset(place, rotation, reason);
    // Looks every 0.1 seconds for 3 seconds, about 30 times, and acts on the first match only. A
    // bike that has been driven off is left alone. The new call starts from the wished position,
    // not from `place`, so that several moves in a row do not add up.
    if (room)
        _steppingAside =
            Streams::Interval(SecondsBetweenLooks)
                .TakeUntil(Streams::Timer(SecondsToMeet))
                .First([=, this] { return StandsAt(place) && FreePlaces::MustLeave(place, *room, isUnaware); })
                .Subscribe([=, this] { Respawn(position, rotation, ""); });
}

bool CustomRespawner::StandsAt(Vector3 place) const
{
    constexpr float Tolerance = 0.3f;
    // Height is left out, so a bike that settles on its wheels still counts as standing there.
    return _bike && Distance(_bike->Physics().Rigidbody().Position().WithY(0), place.WithY(0)) < Tolerance;
}

void CustomRespawner::RespawnToSpawnPoint(const RespawnPointData& point, const std::string& reason)
{
    Respawn(point.Anchor.Position, point.Anchor.Rotation, reason);
}

void CustomRespawner::RespawnToSamePosition(const std::string& reason)
{
    if (!_bike)
        return;
    // This calls Reset directly, without the looks for other players that Respawn starts. If
    // WayOut has no pose to give, the bike goes to a point near it.
    if (const auto pose = FreePlaces::WayOut(Upright(*_bike)))
        return InputParams().Player->Reset(pose->Position, pose->Rotation, reason);
    RespawnToClosestRoad(reason, _bike->Physics().Rigidbody().Position());
}

void CustomRespawner::RespawnToInitialPosition(const std::string& reason)
{
    // The pose comes from the bike's own physics, not from the start in the parameters.
    if (_bike)
        Respawn(_bike->Physics().InitialPosition(), _bike->Physics().InitialDirection(), reason);
}

void CustomRespawner::RespawnToClosestRoad(const std::string& reason, Vector3 targetPosition, Vector3 heading)
{
    if (const RespawnPointData* nearest = GetClosestRespawnPoint(targetPosition))
    {
        // Basic points compete along with those of the nearest one's type, but a point of some
        // third type is not taken just because it is close.
        const auto isWanted = [nearest](const RespawnPointData& point) {
            return point.Type == PointType::Basic || point.Type == nearest->Type;
        };
        return RespawnToSpawnPoint(BestPointAround(*nearest, isWanted, targetPosition, heading), reason);
    }
    Log::Error("RespawnPoints is empty! A world gets them from its streets: build it anew with citytool.");
}

const RespawnPointData& CustomRespawner::BestPointAround(const RespawnPointData& nearest, const PointFilter& isWanted,
                                                         Vector3 position, Vector3 heading) const
{
    const std::optional<Vector3> ahead = InputParams().WayAhead ? InputParams().WayAhead() : std::nullopt;
    // The way leads to the target of WayAhead if there is one, and otherwise along the heading. It
    // is flattened, so climbing does not count as getting ahead.
    const Vector3 way = (ahead ? *ahead - position : heading).WithY(0).Normalized();
    // The cost is the distance in metres plus a fine for each drawback. A point 10 m off that
    // faces the wrong way costs 35, and so loses to one 30 m off without drawbacks.
    const auto costOf = [&](const RespawnPointData& point) {
        const auto& [place, rotation] = point.Anchor;
        const bool leadsAway = Dot(rotation * Vector3::Forward, ahead ? *ahead - place : heading) < 0;
        // Measured along the way: a point 2 m further on has gained ground, one 1 m further on has
        // not.
        const bool gainsGround = Dot(way, place - position) > FairGain;
        return Distance(place, position) + (leadsAway ? DetourForADirection : 0) +
               (gainsGround ? DetourForFairness : 0) + (FreePlaces::HasFreeView(place, rotation) ? 0 : DetourForAView);
    };
    // The nearest starts as the best and is replaced only at a lower cost, so it wins a tie.
    const RespawnPointData* best = &nearest;
    float least = costOf(nearest);
    // With the nearest 10 m away, nothing beyond 50 m is considered. That limits the detour even
    // if the nearest has several fines, and spares far points the view test.
    const float reach = Distance(nearest.Position(), position) + DetourForAView;
    for (const RespawnPointData& point : _points)
    {
        if (!isWanted(point) || Distance(point.Position(), position) > reach)
            continue;
        if (const float cost = costOf(point); cost < least)
        {
            best = &point;
            least = cost;
        }
    }
    return *best;
}

void CustomRespawner::RespawnToSpawnPointOfType(PointType type, const std::string& reason, Vector3 crashPosition,
                                                Vector3 heading)
{
    // The same filter serves both searches, so BestPointAround cannot swap in an inactive point or
    // one of another type. If no point of the type is active, the bike goes to the closest road.
    const auto isWanted = [type](const RespawnPointData& point) { return point.Type == type && point.IsActive; };
    if (const RespawnPointData* nearest = Nearest(_points, InputParams().Player->WorldPosition(), isWanted))
        return RespawnToSpawnPoint(BestPointAround(*nearest, isWanted, crashPosition, heading), reason);
    RespawnToClosestRoad(reason, crashPosition, heading);
}

void CustomRespawner::RespawnNetworkPlayer(IPlayer& player, const NetworkPlayer& networkPlayer)
{
    // The pose is used just as the network has it, with no search for a free place.
    const Transform& pose = networkPlayer.SyncPosition().GetTransform();
    player.Reset(pose.Position(), pose.Rotation(), "network_respawn");
}

void CustomRespawner::SetRespawnPointsOfTypeActive(PointType type, bool isActive)
{
    // Only the copy in `_points` changes, so another Init brings back the flags from the
    // parameters.
    for (RespawnPointData& point : _points)
        if (point.Type == type)
            point.IsActive = isActive;
}

void CustomRespawner::SetRespawnPointsOfTypeWithTagActive(PointType type, std::string_view respawnPointTag,
                                                          bool isActive)
{
    // The case of the tag does not matter: "Arena" also switches points tagged "arena".
    for (RespawnPointData& point : _points)
        if (point.Type == type && Text::EqualsIgnoreCase(point.Tag, respawnPointTag))
            point.IsActive = isActive;
}
}
