#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
class CarAi;
class CarSkin;

/// One body in one colour.
struct CarSkinData
{
    RECORD(CarSkinData)

    /// Its weight in the draw.
    int Probability = 1;
    Ref<Game::CarSkin> CarSkin;
    Color Paint;
};

class CarSpawnSettings final : public Asset
{
    OBJECT_TYPE(CarSpawnSettings)

    /// The cars of all players count.
    int MaxCarsAroundPlayer = 0;
    /// A car that the room does not know.
    Ref<CarAi> CarBaseTemplate;
    /// The room names a skin by its place here, so add at the end only.
    std::vector<CarSkinData> CarSkins;
};
}
