/*
 * Works out size and local position of an interface rectangle from its anchors, pivot and offsets
 * or from the layout above it, and writes them to the transform when something is read. Setters
 * store a value and mark what depends on it: Invalidate for a whole subtree, MarkMoved for a
 * position alone. Reads go through Resolve, which settles the size first and the position second.
 * Both ask the parent for its rectangle, so the work runs from the top down, and a parent's layout
 * has set _place before its child uses it.
 */
#include "Engine/Canvas/UiRect.h"

#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Graphic.h"
#include "Engine/Canvas/Layout.h"
#include "Engine/Rendering/Screen.h"

#include <utility>

namespace Engine
{
DESCRIBE_TYPE(UiRect, Component, FIELD(_anchor), FIELD(_pivot), FIELD(_position), FIELD(_size), FIELD(_margin),
              FIELD(_grow), FIELD(_ignoreLayout));

namespace
{
/// Whether it is one of that kind, and the first.
template <class Part>
bool Take(Ref<Part>& part, UiElement& element)
{
    if (part)
        return false;
    part = dynamic_cast<Part*>(&element);
    return static_cast<bool>(part);
}
}

UiRect& UiRect::Of(SceneObject& object)
{
    UiRect* found = Find(object);
    UiRect& rect = found ? *found : object.AddComponent<UiRect>();
    rect.Drive();
    return rect;
}

UiRect* UiRect::Find(const SceneObject& object)
{
    // Compares the exact type, which is enough for a final class and spares a dynamic cast on this
    // much used path.
    for (const auto& component : object.Components())
        if (component->GetType() == &RegisteredType)
            return static_cast<UiRect*>(component.get());
    return nullptr;
}

void UiRect::OnLoaded()
{
    if (!_anchor)
        _anchor = _size == Vector2::Zero ? Anchors() : Anchors::At({0.5f, 0.5f});

    // Emptied here, so that loading twice does not add it twice. Stretched across a parent of 100
    // with margins 10 and 30 and the pivot at 0.5, the position changes by -10 and the size by
    // -40: the rectangle runs from 10 to 70.
    const Insets margin = std::exchange(_margin, {});
    for (int axis = 0; axis < 2; ++axis)
    {
        const float anchor = _anchor->Min[axis];
        const float lower = margin.Lower()[axis];
        const float upper = margin.Upper()[axis];
        const bool isStretched = anchor != _anchor->Max[axis];
        _position[axis] += Math::LerpUnclamped(lower, -upper, isStretched ? Pivot()[axis] : anchor);
        if (isStretched)
            _size[axis] -= lower + upper;
    }
    Drive();
}

void UiRect::SetAnchors(Anchors anchors)
{
    // A pivot that was not set follows the anchors. Storing it first keeps it at 0.5 when centred
    // anchors move to a corner, where it would otherwise become 0.
    _pivot = Alignment{Pivot()};
    if (std::exchange(_anchor, anchors) != anchors)
        Invalidate();
}

Vector2 UiRect::Pivot() const
{
    return _pivot ? _pivot->Point : (GetAnchors().Min + GetAnchors().Max) / 2;
}

void UiRect::SetPivot(Vector2 pivot)
{
    // Children are placed in a space whose origin is the pivot, so they shift with it and
    // MarkMoved would not do.
    if (std::exchange(_pivot, Alignment{pivot}) != Alignment{pivot})
        Invalidate();
}

Vector2 UiRect::AnchoredPosition() const
{
    // Under a layout the stored position has no effect, so the value is measured back from where
    // the layout put the pivot.
    if (!PlacingLayout())
        return _position;
    return GetTransform().LocalPosition().XY() - AnchorSpan().PointAt(Pivot());
}

void UiRect::SetAnchoredPosition(Vector2 position)
{
    if (std::exchange(_position, position) != position)
        MarkMoved();
}

void UiRect::SetExtraSize(Vector2 size)
{
    if (std::exchange(_size, size) != size)
        Invalidate();
}

Vector2 UiRect::OffsetMin() const
{
    // With a span of 100, a size of 60, the pivot at 0.5 and a position of -10 this gives -10 -
    // (-40 * 0.5) = 10. SetOffsets is the inverse.
    return AnchoredPosition() - Scale(Size() - AnchorSpan().Size(), Pivot());
}

Vector2 UiRect::OffsetMax() const
{
    return OffsetMin() + Size() - AnchorSpan().Size();
}

void UiRect::SetOffsetMin(Vector2 offset)
{
    SetOffsets(offset, OffsetMax());
}

void UiRect::SetOffsetMax(Vector2 offset)
{
    SetOffsets(OffsetMin(), offset);
}

void UiRect::SetOffsets(Vector2 min, Vector2 max)
{
    SetExtraSize(max - min);
    SetAnchoredPosition(min + Scale(max - min, Pivot()));
}

Vector2 UiRect::Size() const
{
    Resolve();
    return _resolvedSize;
}

void UiRect::SetSize(Vector2 size)
{
    SetWidth(size.X);
    SetHeight(size.Y);
}

void UiRect::SetLength(int axis, float length)
{
    Vector2 size = _size;
    // A layout takes the stored size as the wanted length itself. Elsewhere it is the excess over
    // the anchors: a length of 60 in a span of 100 is stored as -40.
    size[axis] = PlacingLayout() ? length : length - AnchorSpan().Size()[axis];
    SetExtraSize(size);
}

Rect UiRect::LocalRect() const
{
    const Vector2 size = Size();
    return Rect::FromMinSize(-Scale(size, Pivot()), size);
}

std::array<Vector3, 4> UiRect::WorldCorners() const
{
    const Rect local = LocalRect();
    const auto corner = [&](Vector2 at) { return GetTransform().PointToWorld(Vector3::FromXY(local.PointAt(at))); };
    return {corner({0, 0}), corner({0, 1}), corner({1, 1}), corner({1, 0})};
}

Rect UiRect::WorldRect() const
{
    const std::array<Vector3, 4> corners = WorldCorners();
    return Rect::FromMinMax(Min(Min(corners[0], corners[1]), Min(corners[2], corners[3])).XY(),
                            Max(Max(corners[0], corners[1]), Max(corners[2], corners[3])).XY());
}

Vector2 UiRect::ScreenToLocal(Vector2 screenPoint) const
{
    Resolve();
    return GetTransform().PointToLocal(Vector3::FromXY(screenPoint, GetTransform().Position().Z)).XY();
}

bool UiRect::ContainsScreenPoint(Vector2 screenPoint) const
{
    // A rectangle scaled to nothing maps screen points to 0 on that axis, which may well lie
    // inside it, so the empty box is ruled out first.
    return !WorldRect().IsEmpty() && LocalRect().Contains(ScreenToLocal(screenPoint));
}

UiRect* UiRect::ParentRect() const
{
    for (const SceneObject* object = GetSceneObject().Parent(); object; object = object->Parent())
        if (UiRect* rect = Find(*object))
            return rect;
    return nullptr;
}

float UiRect::WantedWidth() const
{
    const ContentFitter* fitter = OwnFitter();
    if (fitter && fitter->FitsWidth())
        return std::min(ContentWidth(), fitter->MaxWidth());
    return _size.X > 0 ? _size.X : ContentWidth();
}

float UiRect::WantedHeight(float width) const
{
    const ContentFitter* fitter = OwnFitter();
    // The width comes as an argument because the height of content may depend on it, as with
    // wrapped text.
    return _size.Y <= 0 || (fitter && fitter->FitsHeight()) ? ContentHeight(width) : _size.Y;
}

float UiRect::ContentWidth() const
{
    if (const Layout* layout = OwnLayout())
        return layout->ContentWidth();
    return GetParts().Graphic ? _parts.Graphic->ContentWidth() : 0;
}

float UiRect::ContentHeight(float width) const
{
    if (const Layout* layout = OwnLayout())
        return layout->ContentHeight(width);
    return GetParts().Graphic ? _parts.Graphic->ContentHeight(width) : 0;
}

void UiRect::Invalidate()
{
    Drive();
    const UiRect* top = this;
    // A change here can alter what the parent's layout wants, and so on upwards. The climb ends at
    // the first rectangle that no layout places, and all below that is marked.
    while (const Layout* layout = top->PlacingLayout())
        top = Find(layout->GetSceneObject());
    MarkStale(top->GetSceneObject());
    top->GetTransform().MarkStale();
}

void UiRect::InvalidateContent()
{
    if (OwnFitter() || ((_size.X <= 0 || _size.Y <= 0) && PlacingLayout()))
        Invalidate();
}

void UiRect::MarkStale(const SceneObject& object)
{
    // Stops where a rectangle is stale already, since all below it are too. Objects without a
    // rectangle are passed through.
    if (UiRect* rect = Find(object); rect && std::exchange(rect->_isStale, true))
        return;
    for (const SceneObject* child : object.Children())
        MarkStale(*child);
}

void UiRect::MarkMoved()
{
    Drive();
    _hasMoved = true;
    GetTransform().MarkStale();
}

const UiRect::Parts& UiRect::GetParts() const
{
    const auto components = GetSceneObject().Components();
    // The count serves as the cache key. A change that leaves it equal shows only after
    // InvalidateParts, whose 0 cannot match, as this component itself counts.
    if (std::exchange(_partsComponentCount, components.size()) == components.size())
        return _parts;

    _parts = {};
    for (const auto& component : components)
        if (auto* element = dynamic_cast<UiElement*>(component.get())) // all parts are, and each is only one of them
            Take(_parts.Graphic, *element) || Take(_parts.Layout, *element) || Take(_parts.Fitter, *element) ||
                Take(_parts.Group, *element) || Take(_parts.Mask, *element) || Take(_parts.Canvas, *element) ||
                Take(_parts.HitTester, *element);
    return _parts;
}

void UiRect::InvalidateParts()
{
    _partsComponentCount = 0;
    Invalidate();
}

void UiRect::OnCreated()
{
    Drive();
}

void UiRect::OnDestroyed()
{
    // Must precede the release of the transform: Invalidate calls Drive, which could otherwise
    // take hold of it again.
    Invalidate();
    GetTransform().SetDriver(nullptr);
}

void UiRect::OnParentChanged()
{
    if (_isDriving)
        Invalidate();
}

void UiRect::OnChildrenChanged()
{
    if (_isDriving && OwnLayout())
        Invalidate();
}

void UiRect::AfterPositionWritten(Vector3 localPosition)
{
    const Canvas* root = RootCanvas();
    // Turns a written position back into an anchored one: 40, where the anchors put the pivot at
    // 50, is stored as -10.
    if (!root || root->Space() == CanvasSpace::World)
        _position = localPosition.XY() - AnchorSpan().PointAt(Pivot());
    // A layout or the screen takes the position back.
    _hasMoved = root || PlacingLayout();
}

void UiRect::Drive()
{
    // Set before the call to Invalidate below, which calls Drive again and would recurse without
    // end.
    if (std::exchange(_isDriving, true))
        return;
    GetTransform().SetDriver(this);
    // A new rectangle starts out stale, and MarkStale would stop at it without reaching the
    // children, which may have been resolved against another parent.
    _isStale = false;
    Invalidate();
}

Layout* UiRect::PlacingLayout() const
{
    const SceneObject& object = GetSceneObject();
    // Looks at the direct parent alone, unlike ParentRect, so an object without a rectangle in
    // between cuts the child off from the layout.
    const UiRect* parent = !_ignoreLayout && object.IsActive() && object.Parent() ? Find(*object.Parent()) : nullptr;
    return parent ? parent->OwnLayout() : nullptr;
}

Layout* UiRect::OwnLayout() const
{
    Layout* layout = GetParts().Layout.Get();
    return layout && layout->IsEnabled() ? layout : nullptr;
}

ContentFitter* UiRect::OwnFitter() const
{
    ContentFitter* fitter = GetParts().Fitter.Get();
    return fitter && fitter->IsEnabled() ? fitter : nullptr;
}

Canvas* UiRect::RootCanvas() const
{
    Canvas* canvas = GetParts().Canvas.Get();
    return canvas && canvas->IsRoot() ? canvas : nullptr;
}

Rect UiRect::AnchorSpan() const
{
    const UiRect* parent = ParentRect();
    const Rect area = parent ? parent->LocalRect() : Rect();
    return Rect::FromMinMax(area.PointAt(GetAnchors().Min), area.PointAt(GetAnchors().Max));
}

Vector2 UiRect::FittedSize(Vector2 size) const
{
    const ContentFitter* fitter = OwnFitter();
    // Width before height, which is worked out for the fitted width.
    if (fitter && fitter->FitsWidth())
        size.X = WantedWidth();
    if (fitter && fitter->FitsHeight())
        size.Y = WantedHeight(size.X);
    return size;
}

void UiRect::Resolve() const
{
    // Reading only brings what is remembered up to date, so it counts as constant.
    auto& self = const_cast<UiRect&>(*this);
    self.Drive();
    // Comparing the screen size on every read makes a resized window count without any notice.
    // This comes before the check of _hasMoved, which ResolveSize sets.
    if (_isStale || _resolvedScreenSize != Screen::Size())
        self.ResolveSize();
    if (_hasMoved)
        self.ResolvePosition();
}

void UiRect::ResolveSize()
{
    const Rect span = AnchorSpan(); // resolves the parent, whose layout then places this one
    const Canvas* root = RootCanvas();
    const bool isScreenRoot = root && root->Space() == CanvasSpace::Screen && GetSceneObject().GetScene();
    // The scale is also written once when the object stops being a screen root, to return it to 1.
    // Other rectangles keep the scale they were given.
    if (std::exchange(_isScreenRoot, isScreenRoot) || isScreenRoot)
        GetTransform().SetLocalScale(Vector3::One * (isScreenRoot ? root->PixelsPerUnit() : 1));

    if (isScreenRoot)
        _resolvedSize = Screen::Size() / root->PixelsPerUnit();
    else
        _resolvedSize = PlacingLayout() ? _place.Size() : FittedSize(span.Size() + _size);
    // The size is passed in because this rectangle still counts as stale: a call of Size from
    // within Arrange would start over.
    if (const Layout* layout = OwnLayout())
        layout->Arrange(_resolvedSize);

    _resolvedScreenSize = Screen::Size();
    _isStale = false;
    _hasMoved = true;
}

void UiRect::ResolvePosition()
{
    // Cleared first, as the reads of the transform below come back through Resolve and would
    // otherwise end up here again.
    _hasMoved = false;
    Vector2 position;
    if (_isScreenRoot)
        position = Scale(Screen::Size(), Pivot());
    else if (RootCanvas())
        return; // in the world it stands where its transform says
    else if (PlacingLayout())
        position = ParentRect()->LocalRect().Min() + _place.PointAt(Pivot());
    else
        position = AnchorSpan().PointAt(Pivot()) + _position;
    GetTransform().SetDrivenPosition(Vector3::FromXY(position, GetTransform().LocalPosition().Z));
}

void UiElement::InvalidateParts()
{
    if (UiRect* rect = UiRect::Find(GetSceneObject()))
        rect->InvalidateParts();
}
}
