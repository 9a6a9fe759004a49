#include "Engine/Rendering/DrawList.h"

#include "Engine/Rendering/Atmosphere.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Light.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Rendering/Visuals/StaticBatch.h"
#include "Engine/Scene/SceneObject.h"

#include <bit>

namespace Engine
{
namespace
{
/// The middle of the shadow map lies this share of the shadow distance ahead, and its radius is the rest.
constexpr float ShadowCenterAhead = 0.4f;
/// How deep the shadow map is, in radii to either side: low sun draws the ground out along its rays.
constexpr float ShadowDepthRadii = 3;
/// A see-through decal lies on something solid, so all smoke and glow that is seen is in front of it, wherever the
/// middle of a long strip may be. It is sorted as if it were this many metres farther, and so is an underlay.
constexpr float Setback = 10000;
/// Metres around the line of sight in which nothing hides the camera's subject, and before the subject that stay whole.
constexpr float SightRadius = 1.1f;
constexpr float SubjectReach = 1.3f;
constexpr float SubjectSize = 2.7f;

/// A far walker's shadow is a few pixels, and costs a draw call like a house's. It may fall anywhere along the rays,
/// so only the distance across them counts.
bool IsShadowTooSmall(float radius, Vector3 fromEye, const Light& sun)
{
    constexpr float AlwaysWithinMetres = 25;
    constexpr float FarthestInRadii = 16;
    const float distance = Cross(fromEye, sun.GetTransform().Forward()).Length();
    return distance > std::max(AlwaysWithinMetres, FarthestInRadii * radius);
}

void Prefetch(const void* start, size_t size)
{
    constexpr size_t CacheLine = 64;
    for (size_t offset = 0; offset < size; offset += CacheLine)
        __builtin_prefetch(static_cast<const char*>(start) + offset);
}

Vector4 RowOf(const Matrix4& matrix, int row)
{
    return {matrix.At(row, 0), matrix.At(row, 1), matrix.At(row, 2), matrix.At(row, 3)};
}

bool Mirrors(const Matrix4& matrix)
{
    return Dot(Cross(matrix.Columns[0].XYZ(), matrix.Columns[1].XYZ()), matrix.Columns[2].XYZ()) < 0;
}

/// Two styles with one number only cost draw calls: calls are joined by comparing the styles themselves.
uint32_t GroupOf(const DrawList::Style& style, const Visual& visual)
{
    constexpr uint32_t Mixer = 0x9E3779B1;
    uint32_t group = style.Properties || style.Bones ? visual.GetObjectId().Slot : 0;
    group = group * Mixer + (style.Material ? style.Material->GetObjectId().Slot : 0);
    group = group * Mixer + style.Mesh->GetObjectId().Slot;
    return group * Mixer + style.Section * 4 + style.IsOpened * 2 + style.IsMirrored;
}

/// In the shadow map materials differ only in whether they have two sides.
DrawList::Style InShadowMap(DrawList::Style style)
{
    style.Material = style.Material->IsTwoSided ? style.Material : nullptr;
    style.Properties = nullptr;
    style.IsOpened = false;
    return style;
}
}

DrawList::Volume DrawList::Volume::InsideOf(const Matrix4& worldToClip)
{
    Volume volume;
    for (int axis = 0; axis < 3; ++axis)
    {
        volume.SetPlane(2 * axis, RowOf(worldToClip, 3) + RowOf(worldToClip, axis));
        volume.SetPlane(2 * axis + 1, RowOf(worldToClip, 3) - RowOf(worldToClip, axis));
    }
    return volume;
}

void DrawList::Volume::SetPlane(int index, Vector4 plane)
{
    std::tie(X[index], Y[index], Z[index], W[index]) = std::tie(plane.X, plane.Y, plane.Z, plane.W);
}

bool DrawList::Volume::Touches(const Bounds& box) const
{
    const Vector3 center = box.Center;
    const Vector3 extents = box.Extents();
    int outside = 0;
    for (int i = 0; i < PlaneCount; ++i)
    {
        const float ofCenter = X[i] * center.X + Y[i] * center.Y + Z[i] * center.Z + W[i];
        const float reach = std::abs(X[i]) * extents.X + std::abs(Y[i]) * extents.Y + std::abs(Z[i]) * extents.Z;
        outside |= !(ofCenter + reach >= 0); // also for not-a-number
    }
    return outside == 0;
}

void DrawList::Build(const Camera& camera, const PictureQuality& quality)
{
    _camera = &camera;
    _eye = camera.GetTransform().Position();
    _eyeRotation = camera.GetTransform().Rotation();
    _heightSeen = 2 * std::tan(Math::Radians(camera.FieldOfView / 2));
    _coarseness = quality.Coarseness;
    _view = Volume::InsideOf(camera.WorldToClip());
    AimSight();
    ChooseLights();
    AimShadows(quality);

    _items.clear();
    _instances.clear();
    for (Pass* pass : {&_shadow, &_opaque, &_transparent})
        pass->Entries.clear();
    StaticBatch::BuildWaiting();
    Visual::Grid().Collect([this](const Bounds& box, float reach) { return MayShow(box, reach); }, _candidates);
    AskCandidates();

    std::ranges::sort(_shadow.Entries, {}, &Pass::Entry::Group);
    // By group, then by depth, as one number: the bits of positive floats are in their order.
    std::ranges::sort(_opaque.Entries, {}, [](const Pass::Entry& entry) {
        return uint64_t{entry.Group} << 32 | std::bit_cast<uint32_t>(entry.Depth);
    });
    std::ranges::stable_sort(_transparent.Entries, std::greater(), &Pass::Entry::Depth);
    for (Pass* pass : {&_shadow, &_opaque, &_transparent})
        JoinIntoCalls(*pass);
    std::ranges::sort(_opaque.Calls, {}, [](const Call& call) { return std::pair(call.Depth, call.Section); });
}

void DrawList::AskCandidates()
{
    // They lie all over the memory, and waiting for it takes longer than the work. So each is sent for some turns
    // ahead: first itself, which knows its transform, and then that.
    constexpr size_t Ahead = 6;
    const auto at = [this](size_t index) {
        return index < _candidates.size() ? static_cast<Visual*>(_candidates[index]) : nullptr;
    };
    for (size_t i = 0; i < _candidates.size(); ++i)
    {
        if (const Visual* later = at(i + 2 * Ahead))
            Prefetch(later, sizeof(MeshVisual));
        if (const Visual* next = at(i + Ahead))
            Prefetch(&next->GetTransform(), sizeof(Transform));
        Ask(*at(i));
    }
}

void DrawList::Ask(Visual& visual, Wanted wanted)
{
    _wanted = wanted;
    const LayerMask visible = _camera->VisibleLayers;
    if (visual._batch || (visible != LayerMask::All() && !visible.Contains(visual.GetSceneObject().Layer())))
        return;
    if (visual.Reach == Math::Infinity ||
        MayShow({visual.GetTransform().Position(), Vector3::One * 2 * visual.Reach}, visual.MaxDistance))
        visual.AddTo(*this);
}

void DrawList::Add(const Visual& visual, const Drawing& drawing)
{
    const Bounds box = drawing.Reach ? *drawing.Reach : drawing.Mesh.GetBounds().Transformed(drawing.Placement);
    const bool isSeen = _wanted != Wanted::Shadow && _view.Touches(box);
    const bool isInSun = _wanted != Wanted::Picture && _hasShadows && visual.CastsShadows && drawing.CastsShadows &&
                         _shadowView.Touches(box);
    if ((!isSeen && !isInSun) || !IsWithin(box, visual.MaxDistance))
        return;
    const float distance = Distance(_eye, box.Center);
    const float radius = box.Extents().Length();
    const bool isOpened = _sight.W > 0 && visual.CastsShadows && drawing.CastsShadows && _sightBox.Intersects(box) &&
                          !IsOfSubject(visual, box);

    const Matrix4& placement = drawing.Placement;
    const Instance place{{RowOf(placement, 0), RowOf(placement, 1), RowOf(placement, 2)}, visual.Tint * drawing.Tint};
    for (int section = 0; section < drawing.Mesh.SectionCount(); ++section)
    {
        const Style style{.Mesh = &drawing.Mesh,
                          .Material = drawing.Material ? drawing.Material : &visual.MaterialOf(section),
                          .Properties = visual.Properties.IsEmpty() ? nullptr : &visual.Properties,
                          .Bones = drawing.Bones.data(),
                          .Section = section,
                          .IsMirrored = Mirrors(drawing.Bones.empty() ? placement : drawing.Bones[0]),
                          .IsOpened = isOpened};
        const auto item = static_cast<uint32_t>(_items.size());
        _items.push_back({style, place});

        const bool isOpaque = style.Material->Blend == BlendMode::Opaque;
        // By its far end, the ground under everything comes late, when most of it is covered.
        if (isSeen && isOpaque)
            _opaque.Entries.push_back(
                {GroupOf(style, visual), distance + radius + (drawing.IsUnderlay ? Setback : 0), item});
        if (isSeen && !isOpaque)
            _transparent.Entries.push_back({0, distance + (style.Material->IsDecal ? Setback : 0), item});
        if (!isInSun || !isOpaque || style.Material->IsDecal || IsShadowTooSmall(radius, box.Center - _eye, *_sun))
            continue;
        if (drawing.ShadowMesh)
        {
            _items.push_back({style, place});
            _items.back().Look.Mesh = drawing.ShadowMesh;
        }
        _shadow.Entries.push_back(
            {GroupOf(InShadowMap(_items.back().Look), visual), 0, static_cast<uint32_t>(_items.size() - 1)});
    }
}

bool DrawList::MayShow(const Bounds& box, float maxDistance, bool castsShadows) const
{
    return IsWithin(box, maxDistance) &&
           (_view.Touches(box) || (castsShadows && _hasShadows && _shadowView.Touches(box)));
}

bool DrawList::IsWithin(const Bounds& box, float maxDistance) const
{
    const Vector3 gap = Max(Abs(_eye - box.Center) - box.Extents(), Vector3::Zero);
    return gap.LengthSquared() <= maxDistance * maxDistance;
}

int64_t DrawList::TriangleCount() const
{
    int64_t count = 0;
    for (const Pass* pass : {&_shadow, &_opaque, &_transparent})
        for (const Call& call : pass->Calls)
            count += call.Mesh->SectionIndices(call.Section).size() / 3 * call.InstanceCount;
    return count;
}

float DrawList::HeightSeenAt(Vector3 point) const
{
    if (_camera->OrthographicSize)
        return 2 * *_camera->OrthographicSize * _coarseness;
    return _heightSeen * std::max(Distance(_eye, point), _camera->Near) * _coarseness;
}

bool DrawList::IsOfSubject(const Visual& visual, const Bounds& box) const
{
    // The subject may be a bone, and what is small and close to it belongs to it.
    const Transform& subject = *_camera->Subject;
    return box.Extents().Length() + Distance(box.Center, subject.Position()) < SubjectSize ||
           subject.GetSceneObject().IsBelow(visual.GetSceneObject());
}

void DrawList::AimSight()
{
    _sight = {};
    if (!_camera->Subject)
        return;
    const Vector3 subject = _camera->Subject->Position();
    const Vector3 end = MoveTowards(_eye, subject, std::max(Distance(_eye, subject) - SubjectReach, 0.0f));
    _sight = {end.X, end.Y, end.Z, SightRadius};
    _sightBox = {_eye, {}};
    _sightBox.Encapsulate(end);
    _sightBox.Size += Vector3::One * 2 * SightRadius;
}

void DrawList::ChooseLights()
{
    _sun = nullptr;
    _lamps.clear();
    for (const Light* light : Light::Running())
    {
        if (!_camera->VisibleLayers.Contains(light->GetSceneObject().Layer()))
            continue;
        if (light->Kind == LightKind::Sun)
            _sun = light;
        else if (light->Range > 0 && _camera->Sees(light->GetTransform().Position(), light->Range))
            _lamps.push_back(light);
    }
    std::ranges::sort(_lamps, {},
                      [this](const Light* lamp) { return Distance(_eye, lamp->GetTransform().Position()); });
    _lamps.resize(std::min(_lamps.size(), MaxLamps));
}

void DrawList::AimShadows(const PictureQuality& quality)
{
    const float distance = std::min({Atmosphere::Current().ShadowDistance, quality.ShadowDistance, _camera->Far});
    _hasShadows = quality.ShadowMapSize > 0 && distance > 0 && _sun && _sun->CastsShadows;
    _shadowTexel = 0;
    if (!_hasShadows)
        return;

    const float radius = distance * (1 - ShadowCenterAhead);
    const Quaternion toSunSpace = _sun->GetTransform().Rotation().Inverse();
    Vector3 center = toSunSpace * (_eye + _eyeRotation * Vector3::Forward * (distance * ShadowCenterAhead));
    // Moving by whole texels keeps the edges of shadows from crawling.
    _shadowTexel = 2 * radius / quality.ShadowMapSize;
    center.X = std::floor(center.X / _shadowTexel) * _shadowTexel;
    center.Y = std::floor(center.Y / _shadowTexel) * _shadowTexel;

    const Matrix4 toClip = Matrix4::FromPose({}, {}, Vector3{1, 1, 1 / ShadowDepthRadii} / radius);
    _worldToShadow = toClip * Matrix4::FromPose(-center, toSunSpace);
    _shadowView = Volume::InsideOf(_worldToShadow);
    constexpr int NearPlane = 4; // there is none: a tower far towards the sun still throws its shadow here
    _shadowView.SetPlane(NearPlane, Vector4::Zero);
}

void DrawList::JoinIntoCalls(Pass& pass)
{
    pass.Calls.clear();
    for (const Pass::Entry& entry : pass.Entries)
    {
        const Item& item = _items[entry.Item];
        const Style style = &pass == &_shadow ? InShadowMap(item.Look) : item.Look;
        if (pass.Calls.empty() || style != pass.Calls.back())
            pass.Calls.push_back({style, static_cast<uint32_t>(_instances.size()), 0, entry.Depth});
        ++pass.Calls.back().InstanceCount;
        _instances.push_back(item.Place);
    }
}
}
