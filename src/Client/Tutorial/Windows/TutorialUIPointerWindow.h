#pragma once

#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/Tutorial/Windows/TutorialButtonView.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
/// Where something is on the screen now, in pixels; none while it is not there.
using TutorialPlace = std::function<std::optional<Engine::Rect>()>;
TutorialPlace PlaceOf(const TutorialTarget& target);

struct TutorialUIPointerWindowParams
{
    /// The pointer follows it, and is not seen while it is gone.
    TutorialPlace Target;
    /// What the lesson is about. It stays lit beside the target; left out, only that does.
    TutorialPlace Subject;
    PointerTypes Pointer = PointerTypes::Rect;
    /// Nothing else can be pressed, and the pointer takes the press itself.
    bool BlockUI = false;
    /// The target is pressed by the player's own hand, and nothing else can be; keys go to the game.
    bool LeavesOnlyTarget = false;
    bool ShowArrow = true;
    Sides ArrowSide = Sides::Top;
};

/// Points at a part of the screen. It has no close button, because a player who could close one that blocks the screen
/// would be led no further; such a one closes itself when its target has gone.
class TutorialUIPointerWindow final : public TypedWindow<TutorialUIPointerWindow, TutorialUIPointerWindowParams>
{
    OBJECT_TYPE(TutorialUIPointerWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsModal() const override { return InputParams().BlockUI; }
    bool IsFullScreen() const override { return false; }

    /// The target was pressed. The window closes itself after that.
    Observable<> Clicked() const { return ForThisShowing<Unit>(_clicked); }

private:
    void Init() override;
    void Follow();
    void PlaceBlockerAround(const Engine::Rect& hole);
    /// Answers who tries something else.
    void TellWhatIsDue() const;
    /// The place's area on this window; none for a place that is not given.
    std::optional<Engine::Rect> AreaOf(const TutorialPlace& place) const;

    /// Its children lie around the target: above, below, left and right of it. A press on them only tells what is due.
    Ref<SceneObject> _blocker;
    std::vector<Ref<TutorialButtonView>> _pointers;

    Ref<TutorialButtonView> _pointer;
    ReactiveCommand<> _clicked;
};
}
