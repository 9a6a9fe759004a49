/*
 * Walks the object trees of the canvases depth first and lists what they draw. Pose, alpha, clip
 * and hit tester travel down by value, so a change reaches the objects below but not the siblings.
 * Items refer to edges in _clips; when that outer vector grows, it moves the inner ones without
 * touching their buffers, so the spans stay valid. The layers are sorted only after the walk,
 * which holds references to them.
 */
#include "Engine/Canvas/Drawing/DrawOrder.h"

#include "Engine/Canvas/Drawing/RoundedBox.h"
#include "Engine/Canvas/Graphic.h"

namespace Engine
{
namespace
{
// Z is dropped, so a turn out of the canvas plane shortens an axis: 60 degrees about Y leave Right
// half as long.
FlatPose Below(const FlatPose& parent, const Transform& transform)
{
    Vector2 right = Vector2::Right;
    Vector2 up = Vector2::Up;
    if (const Quaternion rotation = transform.LocalRotation(); rotation != Quaternion::Identity)
    {
        right = (rotation * Vector3::Right).XY();
        up = (rotation * Vector3::Up).XY();
    }
    const Vector2 origin = parent.TransformPoint(transform.LocalPosition().XY());
    const Vector3 scale = transform.LocalScale();
    return {parent.TransformVector(right * scale.X), parent.TransformVector(up * scale.Y), origin};
}

template <class T>
T* IfRunning(const Ref<T>& part)
{
    return part && part->IsRunning() ? part.Get() : nullptr;
}
}

Vector2 FlatPose::PointToLocal(Vector2 pixel) const
{
    // Inverts the two axes by their determinant: with Right (2, 0), Up (0, 4) and the origin at
    // zero, pixel (6, 8) gives (24, 16) / 8 = (3, 2).
    const Vector2 offset = pixel - Origin;
    return Vector2{-Dot(Perpendicular(Up), offset), Dot(Perpendicular(Right), offset)} / AreaScale();
}

DrawOrder::DrawOrder(CanvasSpace space)
{
    const auto addRoot = [this](const Canvas& canvas, const FlatPose& pose) {
        Visit(canvas.GetRect(), {.Pose = pose}, &_layers.emplace_back(Layer{&canvas, canvas.SortingOrder()}));
    };
    if (space == CanvasSpace::World)
        for (const Canvas* canvas : Canvas::SeenInWorld())
            addRoot(*canvas, {});
    else
        for (const Canvas* canvas : Canvas::Running())
            if (canvas->Space() == space && canvas->IsRoot())
                addRoot(*canvas, Below({}, canvas->GetTransform()));
    std::ranges::stable_sort(_layers, {}, &Layer::SortingOrder);
}

void DrawOrder::VisitChildren(const SceneObject& object, const Context& context, Layer& layer)
{
    for (const SceneObject* child : object.Children())
    {
        if (!child->IsActive())
            continue;
        Context below = context;
        below.Pose = Below(context.Pose, child->GetTransform());
        if (const UiRect* rect = UiRect::Find(*child))
            Visit(*rect, below, &layer);
        else
            VisitChildren(*child, below, layer);
    }
}

void DrawOrder::Visit(const UiRect& rect, Context context, Layer* layer)
{
    // A zero, infinite or NaN area ends the branch here, before anything divides by it.
    if (!std::isnormal(context.Pose.AreaScale()))
        return;
    const UiRect::Parts& parts = rect.GetParts();
    if (const Canvas* canvas = parts.Canvas.Get())
    {
        if (!canvas->IsRunning())
            return;
        // A root has its layer already. A nested canvas with its own sorting escapes the masks
        // above it, but still inherits alpha and hit tester.
        if (canvas->HasOwnSorting() && canvas != layer->Root)
        {
            layer = &_layers.emplace_back(Layer{layer->Root, canvas->SortingOrder()});
            context.Clip = {};
        }
    }
    // A tester that is not running sets null, while a missing one lets the inherited tester stand.
    if (parts.HitTester)
        context.Tester = IfRunning(parts.HitTester);
    if (const CanvasGroup* group = IfRunning(parts.Group))
    {
        context.Alpha *= group->Alpha();
        context.BlocksPointer = context.BlocksPointer && group->BlocksPointer();
    }

    if (Graphic* graphic = IfRunning(parts.Graphic))
        layer->Items.push_back({context, graphic, rect.LocalRect()});
    // After the graphic, so that a mask cuts the children but not the graphic on its own object.
    if (const Mask* mask = IfRunning(parts.Mask))
        context.Clip = AddMask(*mask, rect.LocalRect(), context);
    VisitChildren(rect.GetSceneObject(), context, *layer);
}

std::span<const ClipEdge> DrawOrder::AddMask(const Mask& mask, const Rect& area, const Context& context)
{
    const FlatPose& pose = context.Pose;
    std::vector<ClipEdge>& edges = _clips.emplace_back(context.Clip.begin(), context.Clip.end());
    if (area.IsEmpty())
    {
        edges.push_back({.Offset = -1}); // everything is outside
        return edges;
    }

    const float pixelsPerUnit = pose.Right.Length();
    const auto addEdge = [&](Vector2 point, Vector2 direction, float softness, bool isSlanted) {
        // Directions run anticlockwise, so the perpendicular points inwards. A mirroring pose
        // turns that round, which the sign below undoes.
        const Vector2 inwards = Perpendicular(pose.TransformVector(direction)).Normalized();
        const float fade = softness * pixelsPerUnit;
        ClipEdge edge = ClipEdge::Through(pose.TransformPoint(point), inwards * Math::Sign(pose.AreaScale()));
        // Moves the edge in by half the fade, so that a fade of 10 pixels runs from the side to 10
        // pixels inside it.
        edge.Offset -= fade / 2;
        edge.Feather = std::max(fade, isSlanted && !mask.IsFramed() ? 1.0f : 0.0f);
        edges.push_back(edge);
    };

    // The sides come first, because they throw out most.
    const Vector2 softness = mask.Softness();
    addEdge(area.Min(), Vector2::Right, softness.Y, !pose.IsUpright());
    addEdge(area.Max(), Vector2::Left, softness.Y, !pose.IsUpright());
    addEdge(area.Min(), Vector2::Down, softness.X, !pose.IsUpright());
    addEdge(area.Max(), Vector2::Up, softness.X, !pose.IsUpright());

    // Coarser than a drawn corner: the fading bands of many near-parallel edges would add up.
    constexpr float CornerFineness = 0.25f;
    const RoundedBox box(area, mask.CornerRadius(), std::min(pixelsPerUnit, pose.Up.Length()) * CornerFineness);
    const int pointsPerCorner = box.PointCount() / 4;
    // The steps from one corner to the next are sides, which are in already: 4 points per corner
    // make 16 points, of which 4, 8 and 12 are skipped.
    for (int i = 1; i < box.PointCount(); ++i)
        if (const Vector2 point = box.PointAt(i, 0); i % pointsPerCorner != 0)
            addEdge(point, (point - box.PointAt(i - 1, 0)).Normalized(), 0, true);
    return edges;
}
}
