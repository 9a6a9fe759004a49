/*
 * Lists by name the fields of the walking values and of the pedestrian settings that contain them.
 */
#include "Client/Traffic/PedestrianSpawnSettings.h"

#include "Client/Traffic/PedestrianAi.h"

namespace Game
{
DESCRIBE(RuntimePedestrianSpawnSettings, FIELD(MinSpeedMovement), FIELD(MaxSpeedMovement), FIELD(MaxTimeToStop),
         FIELD(DurationStop), FIELD(InaccuracyPosition));
DESCRIBE_TYPE(PedestrianSpawnSettings, Asset, FIELD(Walking), FIELD(MaxPedestriansAroundPlayer),
              FIELD(PedestrianTemplates));
}
