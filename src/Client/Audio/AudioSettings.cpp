/*
 * Lists the fields by which sound settings are described as records, the 3D part nested in the
 * whole.
 */
#include "Client/Audio/AudioSettings.h"

namespace Game
{
DESCRIBE(Sound3DSettings, FIELD(SpatialBlend), FIELD(MaxDistance), FIELD(VolumeRolloffCurve));
DESCRIBE(AudioSettings, FIELD(Volume), FIELD(Pitch), FIELD(Priority), FIELD(StereoPan), FIELD(Mute),
         FIELD(FadeInSeconds), FIELD(FadeOutSeconds), FIELD(Loop), FIELD(Sound3DSettings));
}
