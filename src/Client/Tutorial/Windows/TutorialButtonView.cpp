#include "Client/Tutorial/Windows/TutorialButtonView.h"

#include "Client/UI/Buttons/PressableButton.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Drawing/Ink.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Rendering/Screen.h"

#include <array>

namespace Game
{
DESCRIBE_TYPE(TutorialButtonView, Component, FIELD(_pointerType), FIELD(_arrowAnchor), FIELD(_clickTarget),
              FIELD(_shade), FIELD(_tweenAnimation), FIELD(_sizeOffsetCoefficient));

namespace
{
/// Canvas units between the pointer's edge and the tip of the arrow.
constexpr float ArrowGap = 10;
/// Canvas units by which a small target is outlined at least.
constexpr float LeastMargin = 10;
constexpr float LargestMargin = 28;

Vector2 DirectionOf(Sides side)
{
    switch (side)
    {
    case Sides::Right: return {1, 0};
    case Sides::Bottom: return {0, -1};
    case Sides::Left: return {-1, 0};
    default: return {0, 1};
    }
}

/// Where the screen shows something to press or to read.
std::vector<Engine::Rect> FindWhatMustStayFree()
{
    std::vector<Engine::Rect> areas;
    const DrawOrder order(CanvasSpace::Screen);
    for (const DrawOrder::Layer& layer : order.Layers())
        for (const DrawOrder::Item& item : layer.Items)
        {
            const SceneObject& object = item.Graphic->GetSceneObject();
            const auto* label = dynamic_cast<const Label*>(item.Graphic);
            if (item.Alpha * item.Graphic->GetColor().A == 0)
                continue;
            if (label && !Text::IsBlank(label->ShownText()))
                areas.push_back(InkOf(*label, item.Pose));
            else if (object.Find<Button>() || object.Find<PressableButton>())
                areas.push_back(item.Graphic->GetRect().WorldRect());
        }
    return areas;
}

/// About the view axis, for an arrow that hangs above the middle and points down.
float DegreesOf(Sides side)
{
    constexpr float QuarterTurn = 90;
    return -QuarterTurn * static_cast<float>(side);
}
}

Observable<> TutorialButtonView::Clicked() const
{
    return _clickTarget->Clicked();
}

Disposable TutorialButtonView::Init(bool showArrow, bool blockUI, Sides arrowSide)
{
    _arrowSide = arrowSide;
    _clickTarget->GetSceneObject().SetActive(blockUI);
    _hasArrow = showArrow;
    _arrowAnchor->GetSceneObject().SetActive(showArrow);
    _target = {};
    return RestartAsDisposable(_tweenAnimation);
}

void TutorialButtonView::PlaceOver(const Engine::Rect& target, const std::optional<Engine::Rect>& lit)
{
    UiRect& rect = UiRect::Of(*this);
    rect.SetAnchoredPosition(target.Center());
    const auto enlarged = [this](float length) {
        return length + 2 * Math::Clamp(length * (_sizeOffsetCoefficient - 1) / 2, LeastMargin, LargestMargin);
    };
    Vector2 size{enlarged(target.Width), enlarged(target.Height)};
    if (_pointerType == PointerTypes::Circle)
        size = Vector2::One * std::max(size.X, size.Y);
    rect.SetSize(size);
    const Engine::Rect frame = Engine::Rect::FromMinSize(target.Center() - size / 2, size);
    const Engine::Rect bright = lit.value_or(frame);
    UiRect& shade = UiRect::Of(*_shade);
    shade.SetOffsetMin(Min(bright.Min() - frame.Min(), Vector2::Zero));
    shade.SetOffsetMax(Max(bright.Max() - frame.Max(), Vector2::Zero));

    // Looking for the other controls is dear.
    if (_hasArrow && std::exchange(_target, target) != target)
        FindRoomForArrow();
}

void TutorialButtonView::FindRoomForArrow()
{
    std::vector<Engine::Rect> others = FindWhatMustStayFree();
    // The target itself, and what holds it.
    std::erase_if(others, [place = UiRect::Of(*this).WorldRect().Center()](const Engine::Rect& area) {
        return area.Contains(place);
    });
    const bool hasRoom = std::ranges::any_of(
        std::array{_arrowSide, Sides::Top, Sides::Left, Sides::Right, Sides::Bottom}, [&](Sides side) {
            PlaceArrow(side);
            return HasArrowRoom(others);
        });
    _arrowAnchor->GetSceneObject().SetActive(hasRoom);
}

void TutorialButtonView::PlaceArrow(Sides side)
{
    const Vector2 outwards = DirectionOf(side);
    const Vector2 edge = Scale(outwards, UiRect::Of(*this).Size() / 2);
    _arrowAnchor->SetAnchoredPosition(edge + outwards * (ArrowGap + _arrowAnchor->Height() / 2));
    _arrowAnchor->GetTransform().SetLocalRotation(Quaternion::FromEuler(0, 0, DegreesOf(side)));
}

bool TutorialButtonView::HasArrowRoom(std::span<const Engine::Rect> others) const
{
    const Engine::Rect arrow = _arrowAnchor->WorldRect();
    const Vector2 screen = Screen::Size();
    return arrow.X >= 0 && arrow.Y >= 0 && arrow.Max().X <= screen.X && arrow.Max().Y <= screen.Y &&
           std::ranges::none_of(others, [&](const Engine::Rect& other) { return other.Overlaps(arrow); });
}
}
