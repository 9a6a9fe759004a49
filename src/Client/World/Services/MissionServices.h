#pragma once

namespace Game
{
/// What all activities share, and the missions.
struct MissionServices
{
};
}
