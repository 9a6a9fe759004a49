#pragma once

#include "Client/City/DynamicViewGrid.h"
#include "Client/Respawn/RespawnPoints.h"
#include "Runtime/Initializable.h"

namespace Game
{
class IPlayer;
class NetworkPlayer;
class PlayerBike;
class RealtimeClient;

struct CustomRespawnerParams
{
    /// Collects all that the loaded scenes hold: the points along a city's roads, and those placed by hand. The start
    /// is a point too, and the `Tutorial` one unless there is another.
    static CustomRespawnerParams Collect(Ref<IPlayer> player, const RespawnPointData::AnchorData& start);

    Ref<IPlayer> Player;
    /// Where the player's first bike is stood. Each later one is stood where the one before was.
    RespawnPointData::AnchorData Start;
    std::vector<RespawnPointData> Points;
    std::vector<Ref<RespawnDetector>> Detectors;
    std::vector<Ref<RaceAreaRespawnPoints>> RaceAreas;
    CellGridSettings Grid;
    /// Whose players the bike is not put into. None offline.
    Ref<RealtimeClient> Room;
    /// A place on the player's way, if he is led anywhere. May be empty.
    std::function<std::optional<Vector3>()> WayAhead;
};

/// Puts the local player's bike somewhere else. Each respawn has a reason, which the player's `Respawned` passes on.
class CustomRespawner final : public Initializable<CustomRespawnerParams>
{
    INITIALIZABLE(CustomRespawner, CustomRespawnerParams)

    using PointType = RespawnPointData::PointType;
    static constexpr const char* RespawnReason = "custom_respawn";

    const std::vector<RespawnPointData>& RespawnPointsData() const { return _points; }
    /// A point of any type: the nearest in the first cell around the position that has any, else the nearest of all.
    const RespawnPointData* GetClosestRespawnPoint(Vector3 position) const;
    /// The first of the type, or null.
    const RespawnPointData* GetRespawnPoint(PointType type) const;

    /// Puts the bike there, or beside the players who are there already. Of two who come at once, one steps aside a
    /// moment later.
    void Respawn(Vector3 position, Quaternion rotation, const std::string& reason);
    void RespawnToSpawnPoint(const RespawnPointData& point, const std::string& reason);
    // These two do nothing without a bike.
    /// Puts the bike back on its wheels where it is: turned, or a few steps back, if something stands in its way there;
    /// to the road if it is hemmed in.
    void RespawnToSamePosition(const std::string& reason);
    void RespawnToInitialPosition(const std::string& reason);
    /// Takes the bike to a point nearby, if there is one, where the view is free, the road leads on to where the player
    /// is led, or else the way he was `heading`, and no ground is gained on that way.
    void RespawnToClosestRoad(const std::string& reason, Vector3 targetPosition, Vector3 heading = {});
    /// Takes the bike to the nearest active point of the type, by the same rules; without one, to the closest road.
    void RespawnToSpawnPointOfType(PointType type, const std::string& reason, Vector3 crashPosition,
                                   Vector3 heading = {});
    /// Stands any player's bike where the room has that player.
    static void RespawnNetworkPlayer(IPlayer& player, const NetworkPlayer& networkPlayer);

    void SetRespawnPointsOfTypeActive(PointType type, bool isActive);
    /// The tag may be in any case.
    void SetRespawnPointsOfTypeWithTagActive(PointType type, std::string_view respawnPointTag, bool isActive);

protected:
    void Init() override;

private:
    using PointFilter = std::function<bool(const RespawnPointData&)>;

    void OnBikeChanged(Ref<PlayerBike> bike);
    void ShowPointsOf(Ref<RaceAreaRespawnPoints> shown) const;
    bool StandsAt(Vector3 place) const;
    const RespawnPointData& BestPointAround(const RespawnPointData& nearest, const PointFilter& isWanted,
                                            Vector3 position, Vector3 heading) const;

    /// The world's own copy, since missions switch them.
    std::vector<RespawnPointData> _points;
    DynamicViewGrid<RespawnPointData> _grid;
    Ref<PlayerBike> _bike;
    RespawnPointData::AnchorData _placeOfNextBike;
    DisposableSlot _steppingAside;
};
}
