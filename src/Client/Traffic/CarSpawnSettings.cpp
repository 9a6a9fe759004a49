/*
 * Lists the fields of a skin entry and of the car settings by name.
 */
#include "Client/Traffic/CarSpawnSettings.h"

#include "Client/Traffic/CarAi.h"
#include "Client/Traffic/CarSkin.h"

namespace Game
{
DESCRIBE(CarSkinData, FIELD(Probability), FIELD(CarSkin), FIELD(Paint));
DESCRIBE_TYPE(CarSpawnSettings, Asset, FIELD(MaxCarsAroundPlayer), FIELD(CarBaseTemplate), FIELD(CarSkins));
}
