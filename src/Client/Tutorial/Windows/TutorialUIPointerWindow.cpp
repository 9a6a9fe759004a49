#include "Client/Tutorial/Windows/TutorialUIPointerWindow.h"

#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Windows/BackKey.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(TutorialUIPointerWindow, Window, FIELD(_blocker), FIELD(_pointers));

TutorialPlace PlaceOf(const TutorialTarget& target)
{
    return [place = target.Place()]() -> std::optional<Engine::Rect> {
        if (!place || !place->GetSceneObject().IsActiveInScene())
            return std::nullopt;
        return place->WorldRect();
    };
}

void TutorialUIPointerWindow::Init()
{
    for (const Ref<TutorialButtonView>& pointer : _pointers)
    {
        pointer->GetSceneObject().SetActive(false);
        if (pointer->PointerType() == InputParams().Pointer)
            _pointer = pointer;
    }
    _pointer->Clicked()
        .Subscribe([this] {
            const WindowLease<> showing(this);
            _clicked.Execute();
            showing.Close();
        })
        .AddTo(Disposables());
    _pointer->Init(InputParams().ShowArrow, InputParams().BlockUI, InputParams().ArrowSide).AddTo(Disposables());
    for (const SceneObject* part : _blocker->Children())
        OnClick(part->Find<Button>(), [this] { TellWhatIsDue(); });
    if (InputParams().BlockUI)
        BackKey::Pressed(BackKey::Level::Windows).Subscribe([this] { TellWhatIsDue(); }).AddTo(Disposables());
    Streams::EveryLateFrame().Subscribe([this] { Follow(); }).AddTo(Disposables());
    // Last, as it may end this showing, and what is added after that would outlive it.
    Follow();
}

void TutorialUIPointerWindow::Follow()
{
    const std::optional<Engine::Rect> hole = AreaOf(InputParams().Target);
    _pointer->GetSceneObject().SetActive(hole.has_value());
    const bool isBlocking = InputParams().BlockUI || InputParams().LeavesOnlyTarget;
    _blocker->SetActive(hole && isBlocking);
    _pointer->SetShaded(isBlocking);
    if (hole)
    {
        _pointer->PlaceOver(*hole, AreaOf(InputParams().Subject));
        PlaceBlockerAround(*hole);
    }
    else if (InputParams().BlockUI)
        Close();
}

void TutorialUIPointerWindow::PlaceBlockerAround(const Engine::Rect& hole)
{
    const Engine::Rect all = UiRect::Of(*this).LocalRect();
    const Engine::Rect around[] = {Engine::Rect::FromMinMax({all.X, hole.Max().Y}, all.Max()),
                                   Engine::Rect::FromMinMax(all.Min(), {all.Max().X, hole.Y}),
                                   Engine::Rect::FromMinMax({all.X, hole.Y}, {hole.X, hole.Max().Y}),
                                   Engine::Rect::FromMinMax({hole.Max().X, hole.Y}, {all.Max().X, hole.Max().Y})};
    for (size_t side = 0; side < std::size(around); ++side)
    {
        UiRect& part = UiRect::Of(*_blocker->Children()[side]);
        part.SetAnchoredPosition(around[side].Center() - all.Center());
        part.SetSize(around[side].Size());
    }
}

void TutorialUIPointerWindow::TellWhatIsDue() const
{
    if (IsInteractable())
        GetNotificationWindow()->InfoNotifier("tutorial_lesson_first");
}

std::optional<Engine::Rect> TutorialUIPointerWindow::AreaOf(const TutorialPlace& place) const
{
    const std::optional<Engine::Rect> area = place ? place() : std::nullopt;
    if (!area)
        return std::nullopt;
    const UiRect& root = UiRect::Of(*this);
    return Engine::Rect::FromMinMax(root.ScreenToLocal(area->Min()), root.ScreenToLocal(area->Max()));
}
}
