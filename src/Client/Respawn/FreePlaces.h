#pragma once

#include "Engine/Base/Quaternion.h"
#include "Runtime/Game.h"

namespace Game
{
class RealtimeClient;

/// Players do not touch each other, so two who are put on one place would stand inside each other.
namespace FreePlaces
{
/// The place itself, or the first free one of the rows that begin with it; by the latest that was heard of the others.
Vector3 At(Vector3 place, Quaternion direction, const RealtimeClient& room);
/// Whether another player has come to that place too, and the own one is to go. Of two, it tells that to one.
bool MustLeave(Vector3 place, const RealtimeClient& room);
}
}
