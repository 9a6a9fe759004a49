#include "Engine/Rendering/Light.h"

namespace Engine
{
DESCRIBE_TYPE(Light, Component, FIELD(Kind), FIELD(Color), FIELD(Intensity), FIELD(Range), FIELD(SpotAngle),
              FIELD(CastsShadows));
}
