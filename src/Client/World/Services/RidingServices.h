#pragma once

#include "Client/ServerTime/ClientTimeProvider.h"

namespace Game
{
/// What moves.
struct RidingServices
{
    /// Counts from the world's start until there is a room.
    ClientTimeProvider TimeProvider{UtcNow()};
};
}
