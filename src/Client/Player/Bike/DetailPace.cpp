#include "Client/Player/Bike/DetailPace.h"

#include "Engine/Base/Time.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Scene/Transform.h"

namespace Game
{
namespace
{
/// Metres. About here a bike changes to its far model, which has no parts that move.
constexpr float NearDistance = 24;
constexpr float FarSeconds = 0.15f;
}

bool DetailPace::IsDue(Vector3 position)
{
    const Camera* const camera = Camera::Main();
    if (Time::Now() < _nextTime && camera && Distance(camera->GetTransform().Position(), position) > NearDistance)
        return false;
    _nextTime = Time::Now() + FarSeconds;
    return true;
}
}
