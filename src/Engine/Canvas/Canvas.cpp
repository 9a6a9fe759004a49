#include "Engine/Canvas/Canvas.h"

#include "Engine/Rendering/Screen.h"

namespace Engine
{
namespace
{
constinit std::vector<Canvas*> running;
}

DESCRIBE_TYPE(Canvas, UiElement, FIELD(_space), FIELD(_sortingOrder), FIELD(_ownSorting));
DESCRIBE_TYPE(CanvasScaler, UiElement, FIELD(_referenceResolution), FIELD(_match));
DESCRIBE_TYPE(CanvasGroup, UiElement, FIELD(_alpha), FIELD(_interactable), FIELD(_blocksPointer));
DESCRIBE_TYPE(HitTester, UiElement);
DESCRIBE_TYPE(Mask, UiElement, FIELD(_cornerRadius), FIELD(_softness));
DESCRIBE_TYPE(SafeArea, UiElement);

std::span<Canvas* const> Canvas::Running()
{
    return running;
}

Canvas* Canvas::RootOf(const SceneObject& object)
{
    Canvas* root = nullptr;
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

void Canvas::SetSpace(CanvasSpace space)
{
    _space = space;
    GetRect().Invalidate();
}

float Canvas::PixelsPerUnit() const
{
    const auto* scaler = _space == CanvasSpace::Screen ? GetSceneObject().Find<CanvasScaler>() : nullptr;
    return scaler && scaler->IsEnabled() ? scaler->ScaleFor(Screen::Size()) : 1;
}

void Canvas::OnEnabled()
{
    UiElement::OnEnabled();
    running.push_back(this);
}

void Canvas::OnDisabled()
{
    UiElement::OnDisabled();
    std::erase(running, this);
}

void CanvasScaler::SetReferenceResolution(Vector2 resolution)
{
    _referenceResolution = resolution;
    GetRect().Invalidate();
}

void CanvasScaler::SetMatch(std::optional<float> match)
{
    _match = match;
    GetRect().Invalidate();
}

float CanvasScaler::ScaleFor(Vector2 screenSize) const
{
    const Vector2 screen = Max(screenSize, Vector2::One);
    const Vector2 reference = Max(_referenceResolution, Vector2::One);
    const float byWidth = screen.X / reference.X;
    const float byHeight = screen.Y / reference.Y;
    // A geometric mean, so that twice the width and half the height cancel out.
    return _match ? std::pow(byWidth, 1 - *_match) * std::pow(byHeight, *_match) : std::min(byWidth, byHeight);
}

bool CanvasGroup::AllowsInteraction(const SceneObject& object)
{
    for (const SceneObject* above = &object; above; above = above->Parent())
        if (const auto* group = above->Find<CanvasGroup>(); group && group->IsEnabled() && !group->_interactable)
            return false;
    return true;
}

void SafeArea::OnEnabled()
{
    UiElement::OnEnabled();
    OnFrame();
}

void SafeArea::OnFrame()
{
    const Vector2 screen = Max(Screen::Size(), Vector2::One);
    const Vector2 perPixel{1 / screen.X, 1 / screen.Y};
    GetRect().SetAnchors({Scale(Screen::SafeArea().Min(), perPixel), Scale(Screen::SafeArea().Max(), perPixel)});
}
}
