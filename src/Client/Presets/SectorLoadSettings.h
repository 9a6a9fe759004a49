#pragma once

#include "Engine/Base/Curve.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
class SectorLoadSettings final : public Asset
{
    OBJECT_TYPE(SectorLoadSettings)

    /// From the bike's km/h to the metres ahead of it around which the city is loaded.
    const Curve& SpeedPreloadCurve() const { return _speedPreloadCurve; }

private:
    Curve _speedPreloadCurve;
};
}
