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

bool FreePlaces::MustLeave(Vector3 place, const RealtimeClient& room)
{
    return std::ranges::any_of(room.NetworkPlayers(), [&](const auto& entry) {
        const PositionInfo* pose = entry.Key < room.Id() ? PoseAt(place, *entry.Value) : nullptr;
        return pose && Time::RealNow() - pose->UpdateTime > SilenceOfWhoStands;
    });
}
}
