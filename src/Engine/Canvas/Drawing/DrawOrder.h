#pragma once

#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Drawing/Clipping.h"

#include <deque>

namespace Engine
{
/// Leads from an object's local space to the pixels of its root canvas.
struct FlatPose
{
    Vector2 TransformVector(Vector2 local) const { return Right * local.X + Up * local.Y; }
    Vector2 TransformPoint(Vector2 local) const { return Origin + TransformVector(local); }
    /// Negative if it mirrors, 0 if it flattens.
    float AreaScale() const { return Dot(Perpendicular(Right), Up); }
    /// Leads back to the local space. Not for a pose that flattens.
    Vector2 PointToLocal(Vector2 pixel) const;
    bool IsUpright() const { return Right.Y == 0 && Up.X == 0; }
    bool operator==(const FlatPose&) const = default;

    Vector2 Right = Vector2::Right;
    Vector2 Up = Vector2::Up;
    Vector2 Origin;
};

/// Everything that the canvases of one space show, from back to front: what the picture and the pointer both go by.
/// It is valid until the scene changes.
class DrawOrder
{
public:
    /// What an object inherits from those above it.
    struct Context
    {
        FlatPose Pose;
        float Alpha = 1;
        std::span<const ClipEdge> Clip;
        /// Null where the pointer passes through.
        const HitTester* Tester = nullptr;
        bool BlocksPointer = true;
    };

    struct Item : Context
    {
        Engine::Graphic* Graphic = nullptr;
        Rect Area;
    };

    /// A root canvas, or one with its own sorting.
    struct Layer
    {
        const Canvas* Root = nullptr;
        int SortingOrder = 0;
        std::vector<Item> Items;
    };

    explicit DrawOrder(CanvasSpace space);

    const std::deque<Layer>& Layers() const { return _layers; }

private:
    void VisitChildren(const SceneObject& object, const Context& context, Layer& layer);
    void Visit(const UiRect& rect, Context context, Layer* layer);
    std::span<const ClipEdge> AddMask(const Mask& mask, const Rect& area, const Context& context);

    std::deque<Layer> _layers;
    std::vector<std::vector<ClipEdge>> _clips;
};
}
