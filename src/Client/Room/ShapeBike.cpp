#include "Client/Room/ShapeBike.h"

#include "Engine/Base/Time.h"
#include "Engine/Rendering/Visuals/Visual.h"

#include <numeric>

namespace Game
{
DESCRIBE_TYPE(ShapeBike, Component, FIELD(_paintwork), FIELD(_wheels), FIELD(_paints), FIELD(_wheelRadius));

void ShapeBike::PaintFor(std::string_view name)
{
    const size_t sum = std::accumulate(name.begin(), name.end(), size_t{0},
                                       [](size_t before, uint8_t letter) { return before + letter; });
    for (const Ref<Visual>& part : _paintwork)
        part->Tint = _paints.at(sum % _paints.size());
}

void ShapeBike::Roll(float speed)
{
    _wheelAngle = Math::Repeat(_wheelAngle + Math::Degrees(speed * Time::Delta() / _wheelRadius), 360);
    for (const Ref<Transform>& wheel : _wheels)
        wheel->SetLocalRotation(Quaternion::FromEuler(_wheelAngle, 0, 0));
}
}
