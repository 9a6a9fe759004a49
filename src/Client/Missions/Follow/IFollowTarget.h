#pragma once

#include "Client/Missions/IMission.h"

namespace Game
{
/// Who is followed in a pursuit. It moves by itself. An implementer is an `Object`.
class IFollowTarget : public IGpsArrowTarget
{
public:
    virtual Vector3 WorldPosition() const = 0;
    Vector3 GpsArrowTargetPosition() const final { return WorldPosition(); }
    /// Takes it out of the city.
    virtual void Dispose() = 0;
};
}
