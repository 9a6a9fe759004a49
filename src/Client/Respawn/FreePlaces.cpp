#include "Client/Respawn/FreePlaces.h"

#include "Client/City/CitySpots.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Physics.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"

namespace Game
{
namespace
{
// Metres between bikes that stand side by side, and between their rows.
constexpr float WidthPerBike = 1.6f;
constexpr float LengthPerBike = 2.8f;
constexpr int Rows = 3;
/// Seconds without a new pose after which a player is not just passing.
constexpr double SilenceOfWhoStands = 0.5;
/// The others tell a newcomer after a second.
constexpr double SecondsToHearOthers = 1.5;

// Metres from the middle of a bike: to its wheels' ends, to what it needs to get going, and to the camera.
constexpr float BikeEnd = 1.1f;
constexpr float StartingWay = 4;
constexpr float CameraWay = 7;

// Where a place is looked for when the bike is hemmed in: degrees from its heading, and metres behind it.
constexpr float Turns[] = {0, 45, -45, 90, -90, 135, -135, 180};
constexpr float StepBack = 1;
constexpr int StepsBack = 4;

LayerMask Obstacles()
{
    static const LayerMask mask = LayerMask::FromStored({"Default", "Boundary", "Traffic", "Building"});
    return mask;
}

/// Whether nothing stands on the ground from `rear` to `front` metres ahead, above any kerb.
bool IsClear(Vector3 ground, Quaternion direction, float rear, float front)
{
    const Vector3 halfSize{0.35f, 0.5f, (front - rear) / 2};
    const Vector3 middle = ground + direction * Vector3{0, 1, (front + rear) / 2};
    return Physics::OverlapBox(middle, halfSize, direction, {.Layers = Obstacles()}).empty();
}

/// None if nobody is there.
const PositionInfo* PoseAt(Vector3 place, const NetworkPlayer& player)
{
    if (player.IsMy() || player.SyncActiveState().CurrentState().Value() != UserActiveState::InCity)
        return nullptr;
    const std::vector<PositionInfo>& way = player.SyncPosition().PositionInfos();
    const bool isThere = !way.empty() && (way.back().Position - place).WithY(0).Length() < WidthPerBike * 0.75f;
    return isThere ? &way.back() : nullptr;
}

bool IsTaken(Vector3 place, const RealtimeClient& room)
{
    return std::ranges::any_of(room.NetworkPlayers(),
                               [place](const auto& entry) { return PoseAt(place, *entry.Value) != nullptr; });
}

/// For a bike and its rider, above any kerb.
bool HasRoom(Vector3 ground, Quaternion direction)
{
    constexpr Vector3 HalfSize{0.4f, 0.6f, 1};
    return Physics::OverlapBox(ground + Vector3::Up, HalfSize, direction).empty();
}
}

bool FreePlaces::IsOpen(Vector3 ground, Quaternion direction)
{
    return IsClear(ground, direction, -BikeEnd, StartingWay);
}

bool FreePlaces::HasFreeView(Vector3 ground, Quaternion direction)
{
    return IsClear(ground, direction, -CameraWay, CameraWay);
}

std::optional<RespawnPointData::AnchorData> FreePlaces::WayOut(const RespawnPointData::AnchorData& pose)
{
    const Vector3 back = pose.Rotation * Vector3::Back;
    const std::optional<CastHit> wall =
        Physics::CastRay({pose.Position + Vector3::Up, back}, StepBack * StepsBack, {.Layers = Obstacles()});
    const float room = wall ? wall->Distance : Math::Infinity;
    for (int step = 0; step < StepsBack && static_cast<float>(step) * StepBack < room; ++step)
        for (const float turn : Turns)
        {
            const Vector3 place =
                step == 0 ? pose.Position : OnGround(pose.Position + back * (static_cast<float>(step) * StepBack));
            const Quaternion rotation = Quaternion::FromEuler(0, turn, 0) * pose.Rotation;
            if (IsOpen(place, rotation))
                return RespawnPointData::AnchorData{place, rotation};
        }
    return std::nullopt;
}

Vector3 FreePlaces::At(Vector3 place, Quaternion direction, const RealtimeClient& room)
{
    if (!IsTaken(place, room))
        return place;
    for (int row = 0; row < Rows; ++row)
        for (const float side : {0, 1, -1})
        {
            const Vector3 beside =
                OnGround(place + direction * Vector3(side * WidthPerBike, 0, static_cast<float>(row) * LengthPerBike));
            if (!IsTaken(beside, room) && HasRoom(beside, direction))
                return beside;
        }
    return place;
}

bool FreePlaces::KnowsOthers(const RealtimeClient& room)
{
    if (!room.IsInRoom())
        return false;
    // The own player is made as it comes into the room, and hears no pose after that.
    const PositionInfo& arrival = room.MyNetworkPlayer().Value()->SyncPosition().PositionInfos().back();
    return Time::RealNow() - arrival.UpdateTime > SecondsToHearOthers;
}

bool FreePlaces::MustLeave(Vector3 place, const RealtimeClient& room, bool isUnaware)
{
    return std::ranges::any_of(room.NetworkPlayers(), [&](const auto& entry) {
        const PositionInfo* pose = isUnaware || entry.Key < room.Id() ? PoseAt(place, *entry.Value) : nullptr;
        return pose && Time::RealNow() - pose->UpdateTime > SilenceOfWhoStands;
    });
}
}
