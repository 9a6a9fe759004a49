#pragma once

#include "Client/Respawn/RespawnPoints.h"

namespace Game
{
class RealtimeClient;

/// Where a bike can be stood.
namespace FreePlaces
{
/// Whether a bike that stands there can ride off ahead. A free view also leaves the camera its place behind it.
bool IsOpen(Vector3 ground, Quaternion direction);
bool HasFreeView(Vector3 ground, Quaternion direction);
/// The pose itself if it is open; else the least turn that is, there or a few steps back. None if it is hemmed in.
std::optional<RespawnPointData::AnchorData> WayOut(const RespawnPointData::AnchorData& pose);

// Players do not touch each other, so two who are put on one place would stand inside each other.

/// The place itself, or the first free one of the rows that begin with it; by the latest that was heard of the others.
Vector3 At(Vector3 place, Quaternion direction, const RealtimeClient& room);
/// Whether the room has had the time to tell where the others are.
bool KnowsOthers(const RealtimeClient& room);
/// Whether another player is at that place too, and the own one is to go: of two who came at once one, and whoever came
/// before hearing of the others.
bool MustLeave(Vector3 place, const RealtimeClient& room, bool isUnaware);
}
}
