/*
 * Keeps track of the running canvases and answers which are roots, hidden or in view, and how they
 * scale. Enabling a canvas enters it both in a list and in a culling grid, and disabling takes it
 * out of both. The grid narrows down the world canvases, which are then tested exactly. Questions
 * about an object are answered by climbing its parents, and changes to the scaler invalidate the
 * rectangle on its object.
 */
#include "Engine/Canvas/Canvas.h"

#include "Engine/Base/Bounds.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Screen.h"

namespace Engine
{
namespace
{
constinit std::vector<Canvas*> running;

/// Metres by which what a canvas in the world shows may stick out of its rectangle.
constexpr float Overhang = 2;

CullingGrid& Grid()
{
    static CullingGrid& grid = *new CullingGrid; // never freed: scene objects may outlive the static ones
    return grid;
}
}

DESCRIBE_TYPE(Canvas, UiElement, FIELD(_space), FIELD(_sortingOrder), FIELD(_ownSorting), FIELD(_maxDistance));
DESCRIBE_TYPE(CanvasScaler, UiElement, FIELD(_referenceResolution), FIELD(_match));
DESCRIBE_TYPE(CanvasGroup, UiElement, FIELD(_alpha), FIELD(_interactable), FIELD(_blocksPointer));
DESCRIBE_TYPE(HitTester, UiElement);
DESCRIBE_TYPE(Mask, UiElement, FIELD(_cornerRadius), FIELD(_softness), FIELD(_framed));
DESCRIBE_TYPE(SafeArea, UiElement);

std::span<Canvas* const> Canvas::Running()
{
    // The view is into the live list, so enabling or disabling a canvas while going through it can
    // invalidate it.
    return running;
}

std::vector<const Canvas*> Canvas::SeenInWorld()
{
    const Camera* camera = Camera::Main();
    // The nearest point of the ball counts for the distance: a centre 12 away with radius 3 passes
    // a limit of 10, as 12 - 3 = 9.
    const auto isSeen = [camera](Vector3 center, float radius, float maxDistance) {
        return !camera || (Distance(camera->GetTransform().Position(), center) - radius <= maxDistance &&
                           camera->Sees(center, radius));
    };
    std::vector<Culled*> near;
    // A first pass over the boxes as filed. The ball around such a box is wider than the canvas's
    // own reach, so for an unmoved canvas it is no stricter than the test below.
    Grid().Collect([&](const Bounds& box, float reach) { return isSeen(box.Center, box.Extents().Length(), reach); },
                   near);
    std::vector<const Canvas*> seen;
    // The cast holds because nothing but canvases is added to this grid. The climb to the root
    // comes last, after the tests that can spare it.
    for (const Culled* member : near)
        if (const auto& canvas = static_cast<const Canvas&>(*member);
            canvas._space == CanvasSpace::World &&
            isSeen(canvas.GetTransform().Position(), canvas.Reach(), canvas._maxDistance) && canvas.IsRoot())
            seen.push_back(&canvas);
    return seen;
}

Canvas* Canvas::RootOf(const SceneObject& object)
{
    Canvas* root = nullptr;
    // Goes on to the top instead of stopping at the first canvas, so the last one found is the
    // topmost.
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (const UiRect* rect = UiRect::Find(*above); rect && rect->GetParts().Canvas)
            root = rect->GetParts().Canvas.Get();
    return root;
}

bool Canvas::Hides(const SceneObject& object)
{
    const Canvas* canvas = object.Find<Canvas>();
    return (canvas && !canvas->IsEnabled()) || (object.Parent() && Hides(*object.Parent()));
}

float Canvas::PixelsPerUnit() const
{
    const auto* scaler = _space == CanvasSpace::Screen ? GetSceneObject().Find<CanvasScaler>() : nullptr;
    return scaler && scaler->IsEnabled() ? scaler->ScaleFor(Screen::Size()) : 1;
}

void Canvas::SetMaxDistance(float metres)
{
    _maxDistance = metres;
    Grid().Refile(*this);
}

float Canvas::Reach() const
{
    float reach = 0;
    // The corners are measured from the object's position, not from the rectangle's middle, so an
    // off-centre pivot gives a larger radius.
    for (const Vector3 corner : GetRect().WorldCorners())
        reach = std::max(reach, Distance(corner, GetTransform().Position()));
    return reach + Overhang;
}

bool Canvas::GetFixedPlace(Bounds& box, float& maxDistance)
{
    if (_space != CanvasSpace::World || !GetSceneObject().IsStatic())
        return false;
    // A filed box is right only while the object stays put, so the transform is watched and a move
    // files the canvas anew.
    WatchTransform();
    box = {GetTransform().Position(), Vector3::One * (2 * Reach())};
    maxDistance = _maxDistance;
    return true;
}

void Canvas::OnTransformChanged()
{
    Grid().Refile(*this);
}

void Canvas::OnEnabled()
{
    UiElement::OnEnabled();
    running.push_back(this);
    Grid().Add(*this);
}

void Canvas::OnDisabled()
{
    UiElement::OnDisabled();
    std::erase(running, this);
    CullingGrid::Remove(*this);
}

void CanvasScaler::SetReferenceResolution(Vector2 resolution)
{
    _referenceResolution = resolution;
    GetRect().Invalidate();
}

void CanvasScaler::SetMatch(std::optional<float> match)
{
    _match = match;
    // The size of the canvas in units follows from the scale, so the rectangle has to be worked
    // out again.
    GetRect().Invalidate();
}

float CanvasScaler::ScaleFor(Vector2 screenSize) const
{
    // Sides of at least 1 keep the divisions and powers below finite when the screen or the
    // reference has no size.
    const Vector2 screen = Max(screenSize, Vector2::One);
    const Vector2 reference = Max(_referenceResolution, Vector2::One);
    // A 3840 x 1080 screen with a 1920 x 1080 reference gives 2 and 1. A match of 0.5 then scales
    // by about 1.41, and no match by 1.
    const float byWidth = screen.X / reference.X;
    const float byHeight = screen.Y / reference.Y;
    // A geometric mean, so that twice the width and half the height cancel out.
    return _match ? std::pow(byWidth, 1 - *_match) * std::pow(byHeight, *_match) : std::min(byWidth, byHeight);
}

bool CanvasGroup::AllowsInteraction(const SceneObject& object)
{
    // A group that is switched off is passed over, but the climb continues, since one farther up
    // may still forbid it.
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (const auto* group = above->Find<CanvasGroup>(); group && group->IsEnabled() && !group->_interactable)
            return false;
    return true;
}

void SafeArea::OnEnabled()
{
    UiElement::OnEnabled();
    // Sets the anchors at once rather than leaving the old ones until the next frame callback.
    OnFrame();
}

void SafeArea::OnFrame()
{
    const Vector2 screen = Max(Screen::Size(), Vector2::One);
    const Vector2 perPixel{1 / screen.X, 1 / screen.Y};
    // Anchors are fractions of the parent: on a screen 2000 pixels wide, a safe area from 100 to
    // 1900 gives 0.05 and 0.95.
    GetRect().SetAnchors({Scale(Screen::SafeArea().Min(), perPixel), Scale(Screen::SafeArea().Max(), perPixel)});
}
}
