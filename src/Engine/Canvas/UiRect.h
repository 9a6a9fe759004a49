#pragma once

#include "Engine/Canvas/Anchors.h"
#include "Engine/Scene/SceneObject.h"

namespace Engine
{
class Canvas;
class CanvasGroup;
class ContentFitter;
class Graphic;
class HitTester;
class Layout;
class Mask;

/// The rectangle of an interface object, in canvas units with y up. It drives the object's local position, which is
/// the place of the pivot. Whatever is read, here or on the transform, already reflects every change made before.
class UiRect final : public Component, private ITransformDriver
{
    OBJECT_TYPE(UiRect)

    /// The other components of the object that the canvas asks for, so that it need not search in every frame.
    struct Parts
    {
        Ref<Engine::Canvas> Canvas;
        Ref<Engine::HitTester> HitTester;
        Ref<CanvasGroup> Group;
        Ref<Engine::Graphic> Graphic;
        Ref<Engine::Mask> Mask;
        Ref<Engine::Layout> Layout;
        Ref<ContentFitter> Fitter;
    };

    /// An object that has none gets one that fills its parent.
    static UiRect& Of(SceneObject& object);
    static UiRect& Of(const Component& component) { return Of(component.GetSceneObject()); }
    static UiRect* Find(const SceneObject& object);

    void OnLoaded();

    Anchors GetAnchors() const { return _anchor.value_or(Anchors()); }
    /// Keeps the pivot, the anchored position and the extra size.
    void SetAnchors(Anchors anchors);
    /// The point that the object turns and scales about, as a fraction of the size.
    Vector2 Pivot() const;
    void SetPivot(Vector2 pivot);
    /// The way from the anchors to the pivot.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position);
    /// The size beyond what the anchors span; with anchors in one point, the size. In a layout 0 means "as needed".
    Vector2 ExtraSize() const { return _size; }
    void SetExtraSize(Vector2 size);
    /// The way from the lower left anchor to the lower left corner. Setting it leaves the opposite corner where it is.
    Vector2 OffsetMin() const;
    void SetOffsetMin(Vector2 offset);
    /// The way from the upper right anchor to the upper right corner.
    Vector2 OffsetMax() const;
    void SetOffsetMax(Vector2 offset);

    Vector2 Size() const;
    float Width() const { return Size().X; }
    float Height() const { return Size().Y; }
    /// Changes the size and keeps the anchors.
    void SetSize(Vector2 size);
    void SetWidth(float width) { SetLength(0, width); }
    void SetHeight(float height) { SetLength(1, height); }

    /// The rectangle around the pivot.
    Rect LocalRect() const;
    /// Lower left, upper left, upper right, lower right. On a screen canvas these are pixels.
    std::array<Vector3, 4> WorldCorners() const;
    /// The upright box around the corners.
    Rect WorldRect() const;
    /// Gives 0 on an axis that is scaled to 0.
    Vector2 ScreenToLocal(Vector2 screenPoint) const;
    bool ContainsScreenPoint(Vector2 screenPoint) const;
    /// The nearest one above; objects without a rectangle are looked through.
    UiRect* ParentRect() const;

    /// The share of a row's or column's spare room that this child takes.
    float Grow() const { return _grow; }
    /// Whether it keeps to its anchors although its parent has a layout.
    bool IgnoresLayout() const { return _ignoreLayout; }

    // Layouts and graphics call these.

    /// The size it was given or, where that is 0, what its own layout or graphic needs.
    float WantedWidth() const;
    float WantedHeight(float width) const;
    /// `place` is measured from the parent's lower left corner. Only inside `Layout::Arrange`.
    void Place(const Rect& place) { _place = place; }
    /// Has this rectangle, all below it and the layouts around it worked out again at the next read.
    void Invalidate();
    /// Call it at a change of what the graphic needs; it costs nothing unless a layout or fitter depends on that.
    void InvalidateContent();
    const Parts& GetParts() const;
    void InvalidateParts();

private:
    void OnCreated() override;
    void OnEnabled() override { Invalidate(); }
    void OnDestroyed() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;
    void BeforePositionRead() override { Resolve(); }
    void AfterPositionWritten(Vector3 localPosition) override;

    void Drive();
    void SetLength(int axis, float length);
    void SetOffsets(Vector2 min, Vector2 max);
    /// The layout that places this rectangle, or null.
    Layout* PlacingLayout() const;
    Layout* OwnLayout() const;
    ContentFitter* OwnFitter() const;
    float ContentWidth() const;
    float ContentHeight(float width) const;
    /// In the parent's local space.
    Rect AnchorSpan() const;
    Vector2 FittedSize(Vector2 size) const;
    /// The canvas on this object if there is none above, or null.
    Canvas* RootCanvas() const;

    void Resolve() const;
    void ResolveSize();
    void ResolvePosition();
    void MarkMoved();
    static void MarkStale(const SceneObject& object);

    /// Left out of a file: the centre if there is a size, else the whole parent.
    std::optional<Anchors> _anchor;
    /// Left out of a file: the middle of the anchors, so that what hangs in a corner grows away from it.
    std::optional<Alignment> _pivot;
    Vector2 _position;
    Vector2 _size;
    /// Only in files: the distance kept from the anchors. It becomes part of position and size at load.
    Insets _margin;
    float _grow = 0;
    bool _ignoreLayout = false;

    Rect _place;
    Vector2 _resolvedSize;
    Vector2 _resolvedScreenSize;
    mutable Parts _parts;
    mutable size_t _partsComponentCount = 0;
    bool _isDriving = false;
    bool _isScreenRoot = false;
    /// Below a stale rectangle all are stale.
    bool _isStale = true;
    /// Only the position changed, which does not concern the children.
    bool _hasMoved = false;
};

/// Base of the components that need a rectangle. Overrides of the callbacks call the versions here.
class UiElement : public Component
{
public:
    UiRect& GetRect() const { return UiRect::Of(*this); }
    void OnLoaded() { GetRect(); }

protected:
    void OnCreated() override { GetRect(); }
    void OnEnabled() override { InvalidateParts(); }
    void OnDisabled() override { InvalidateParts(); }

private:
    void InvalidateParts();
};
}
