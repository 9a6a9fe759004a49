#pragma once

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/EnumDesc.h"
#include "Engine/Canvas/UiRect.h"

namespace Engine
{
class Button;
}

namespace Game
{
/// What the tutorial draws over a part of the screen.
enum class PointerTypes
{
    Rect,
    Circle,
    Focus,
};
DESCRIBE_ENUM(PointerTypes, Rect, Circle, Focus)

/// Where the arrow stands; it points inwards.
enum class Sides
{
    Top,
    Right,
    Bottom,
    Left,
};
DESCRIBE_ENUM(Sides, Top, Right, Bottom, Left)

/// One kind of pointer in the `TutorialUIPointerWindow`.
class TutorialButtonView final : public Component
{
    OBJECT_TYPE(TutorialButtonView)

    PointerTypes PointerType() const { return _pointerType; }
    /// A press on it; only one that blocks the screen takes any.
    Observable<> Clicked() const;
    /// Its animation runs until the handle ends.
    [[nodiscard]] Disposable Init(bool showArrow, bool blockUI, Sides arrowSide);
    /// Darkens all around it.
    void SetShaded(bool isShaded) { _shade->SetActive(isShaded); }
    /// Lies over that part of the parent's rectangle, a little larger. What is `lit` as well lies in no shade. The
    /// arrow changes to another side where it would leave the screen or lie over another control or a text, and goes
    /// where there is no room at all.
    void PlaceOver(const Engine::Rect& target, const std::optional<Engine::Rect>& lit = std::nullopt);

private:
    void FindRoomForArrow();
    void PlaceArrow(Sides side);
    bool HasArrowRoom(std::span<const Engine::Rect> others) const;

    PointerTypes _pointerType = PointerTypes::Rect;
    /// Turned about its middle to the arrow's side; the arrow below it points down.
    Ref<UiRect> _arrowAnchor;
    Ref<Button> _clickTarget;
    Ref<SceneObject> _shade;
    Ref<TweenAnimation> _tweenAnimation;
    float _sizeOffsetCoefficient = 1.2f;
    Sides _arrowSide = Sides::Top;
    bool _hasArrow = false;
    Engine::Rect _target;
};
}
