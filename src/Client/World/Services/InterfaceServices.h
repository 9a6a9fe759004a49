#pragma once

#include "Client/UI/Map/MapMarkSource.h"

namespace Game
{
/// What is shown over the ride.
struct InterfaceServices
{
    /// What every map of this world is given.
    MapBaseParams Map;
};
}
