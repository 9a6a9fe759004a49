#pragma once

#include "Client/Tutorial/TutorialSystem.h"
#include "Client/UI/Map/MapMarkSource.h"

namespace Game
{
/// What is shown over the ride.
struct InterfaceServices
{
    TutorialSystem Tutorial;
    /// What every map of this world is given.
    MapBaseParams Map;
};
}
