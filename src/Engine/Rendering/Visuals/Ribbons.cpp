/*
 * Builds the flat strips of lines and trails. A line makes its joints anew from `Points` whenever
 * it is drawn; a trail adds and drops marks in each late frame and turns them into joints when
 * drawn. Both end in `AddRibbon`, where a joint's `Along` picks width, colour and texture
 * coordinate, and `IsJoined` ties it to the joint before or leaves a gap.
 */
#include "Engine/Rendering/Visuals/Ribbons.h"

#include "Engine/Base/Time.h"
#include "Engine/Rendering/DrawList.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Transform.h"

namespace Engine
{
DESCRIBE_DERIVED(RibbonVisual, Visual, FIELD(Width), FIELD(WidthFactor), FIELD(Colors), FIELD(LiesFlat));
DESCRIBE_TYPE(LineVisual, RibbonVisual, FIELD(Points), FIELD(IsInWorld));
DESCRIBE_TYPE(TrailVisual, RibbonVisual, FIELD(IsEmitting), FIELD(Lifetime), FIELD(Spacing));

void RibbonVisual::AddRibbon(DrawList& list, std::span<const Joint> joints)
{
    MeshData data;
    for (uint32_t i = 0; i < joints.size(); ++i)
    {
        const Joint& joint = joints[i];
        const bool hasPrevious = i > 0 && joint.IsJoined;
        const bool hasNext = i + 1 < joints.size() && joints[i + 1].IsJoined;
        // Runs from the previous neighbour to the next, so that a bend is cut halfway between its
        // two sides. At the end of a piece the joint itself stands in for the missing neighbour.
        const Vector3 direction = joints[hasNext ? i + 1 : i].Position - joints[hasPrevious ? i - 1 : i].Position;
        const Vector3 normal = LiesFlat ? joint.Up : (list.Eye() - joint.Position).Normalized();
        const float width = Width * (WidthFactor.IsEmpty() ? 1 : WidthFactor.Evaluate(joint.Along));
        const Vector3 toLeft = Cross(direction, normal).Normalized() * width;
        for (const float across : {0.0f, 1.0f})
        {
            data.Positions.push_back(joint.Position + toLeft * (across - 0.5f));
            data.Normals.push_back(normal);
            data.Uvs.push_back({joint.Along, across});
            data.Colors.push_back(Colors.Evaluate(joint.Along));
        }
        if (hasPrevious)
            data.Indices.insert(data.Indices.end(), {2 * i - 2, 2 * i - 1, 2 * i + 1, 2 * i - 2, 2 * i + 1, 2 * i});
    }
    if (data.Indices.empty())
        return;
    if (!Material)
        Material = Catalogue::Get<Engine::Material>("materials/Ribbon");
    _mesh.SetData(std::move(data));
    list.Add(*this, {.Mesh = _mesh});
}

void LineVisual::AddTo(DrawList& list)
{
    std::vector<Joint> joints;
    float length = 0;
    for (const Vector3 point : Points)
    {
        const Vector3 position = IsInWorld ? point : GetTransform().PointToWorld(point);
        // `Along` holds metres until the whole length is known. Points 1 m and then 3 m apart give
        // 0, 1 and 4, which become 0, 0.25 and 1 below.
        length += joints.empty() ? 0 : Distance(joints.back().Position, position);
        joints.push_back({position, GetTransform().Up(), length});
    }
    for (Joint& joint : joints)
        joint.Along = Math::InverseLerp(0, length, joint.Along);
    AddRibbon(list, joints);
}

void TrailVisual::OnDisabled()
{
    RibbonVisual::OnDisabled();
    Clear();
}

void TrailVisual::OnLateFrame()
{
    // The oldest mark stays until the next has also run out, so that the end fades instead of jumping.
    while (!_marks.empty() && Time::Now() - _marks[_marks.size() > 1 ? 1 : 0].Time > Lifetime)
        _marks.pop_front();

    // The exchange stands first so that it happens even without marks. The first mark after a
    // pause is not joined, which keeps the trail from bridging the gap.
    const bool continues = std::exchange(_wasEmitting, IsEmitting) && !_marks.empty();
    if (!IsEmitting)
        return;
    const Mark here{{GetTransform().Position(), GetTransform().Up(), 0, continues}, Time::Now()};
    // The newest mark is a head that travels with the object until it is at least `Spacing` from
    // the mark behind it; then it stays and a new head is added. The first mark of a run is not
    // joined and so is never taken for a head.
    const bool hasHead = continues && _marks.size() > 1 && _marks.back().Place.IsJoined;
    if (hasHead && Distance(_marks[_marks.size() - 2].Place.Position, _marks.back().Place.Position) < Spacing)
        _marks.back() = here;
    else
        _marks.push_back(here);
}

void TrailVisual::AddTo(DrawList& list)
{
    std::vector<Joint> joints;
    // Age serves as the position along the ribbon: with a lifetime of 2 s, a mark made 0.5 s ago
    // lies at 0.25.
    for (const Mark& mark : _marks)
        joints.emplace_back(mark.Place).Along =
            Math::InverseLerp(0, Lifetime, static_cast<float>(Time::Now() - mark.Time));
    AddRibbon(list, joints);
}
}
