/*
 * Sorts the model's visuals into two detail levels on creation, then tints and poses its parts on
 * request. Steer and Lift set their rotations outright, while Roll adds up what the wheels have
 * turned in _wheelAngle.
 */
#include "Client/Room/ShapeBike.h"

#include "Engine/Rendering/Visuals/DetailLevels.h"

#include <numeric>

namespace Game
{
DESCRIBE_TYPE(ShapeBike, Component, FIELD(_farModel), FIELD(_paintwork), FIELD(_wheels), FIELD(_fork), FIELD(_paints),
              FIELD(_rearAxle), FIELD(_frontAxle), FIELD(_wheelRadius));

void ShapeBike::OnCreated()
{
    constexpr float Length = 2;
    DetailLevel near{.MinScreenHeight = 0.07f};
    DetailLevel far{.MinScreenHeight = 0.008f};
    for (const Ref<Visual>& part : GetSceneObject().FindAllBelow<Visual>(Inactive::Include))
        (part->GetSceneObject().IsBelow(*_farModel) ? far : near).Visuals.push_back(part);
    DetailLevels& levels = GetSceneObject().AddComponent<DetailLevels>();
    levels.Size = Length;
    levels.SetLevels({std::move(near), std::move(far)});
}

void ShapeBike::PaintFor(std::string_view name)
{
    // Letters count as unsigned bytes, whatever the sign of char on a platform: "Ab" gives 65 + 98
    // = 163, which with 5 paints picks index 3.
    const size_t sum = std::accumulate(name.begin(), name.end(), size_t{0},
                                       [](size_t before, uint8_t letter) { return before + letter; });
    for (const Ref<Visual>& part : _paintwork)
        part->Tint = _paints.at(sum % _paints.size());
}

void ShapeBike::Steer(float angle)
{
    _fork->SetLocalRotation(Quaternion::FromAngleAxis(angle, Vector3::Up));
}

void ShapeBike::Lift(float angle)
{
    const Vector3 axle = angle < 0 ? _rearAxle : _frontAxle;
    const Quaternion turn = Quaternion::FromAngleAxis(angle, Vector3::Right);
    // Holds the chosen axle at the height of the wheel's radius while the rest turns about it. At
    // angle 0 the front axle counts, and with the default sizes y is 0.3 - 0.32 = -0.02.
    GetTransform().SetLocalPose(axle.WithY(_wheelRadius) - turn * axle, turn);
}

void ShapeBike::Roll(float distance)
{
    _wheelAngle = Math::Repeat(_wheelAngle + Math::Degrees(distance / _wheelRadius), 360);
    for (const Ref<Transform>& wheel : _wheels)
        wheel->SetLocalRotation(Quaternion::FromEuler(_wheelAngle, 0, 0));
}
}
