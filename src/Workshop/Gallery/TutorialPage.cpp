// The gallery's page "Tutorial": the texts and pointers that lead a new player.

#include "Client/ClientComponent.h"
#include "Client/Tutorial/Windows/TutorialHintView.h"
#include "Client/Tutorial/Windows/TutorialHintWindow.h"
#include "Client/Tutorial/Windows/TutorialProgressTextWindow.h"
#include "Client/Tutorial/Windows/TutorialUIPointerWindow.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
namespace
{
class TutorialPage final : public ClientComponent
{
    OBJECT_TYPE(TutorialPage)

private:
    void OnStarted() override
    {
        const Ref<IWindowManager> windows = Client().WindowManager;
        // The page has no ride behind it, so the window manager gets a fixed stream that says the
        // user is in the city.
        windows->SubscribeToUserActiveState(Streams::Return(UserActiveState::InCity)).AddTo(Disposables());
        _hintView->Init({}).AddTo(Disposables());
        _hintView->HideHint();

        // Views of literals, so the copy that the handler below captures stays valid after this
        // method returns.
        const std::vector<std::string_view> keys{"Up", "Down"};
        // This one hides itself, so a click only opens it and no slot holds it.
        _hint->Clicked()
            .Subscribe([=] {
                windows->Show<TutorialHintWindow>({.Message = "tutorial_text_quest_collector", .AutoHide = true});
            })
            .AddTo(Disposables());
        // Shared by the step and the progress text, so that at most one of them is open. With the
        // step open, a click on the progress button only closes the step; the next click opens the
        // progress text.
        const auto inCity = std::make_shared<DisposableSlot>();
        Switch(_step, inCity,
               [=] { return windows->Show<TutorialHintWindow>({"tutorial_306_text_1", keys})->AsDisposable(); });
        Switch(_progress, inCity, [=] {
            return windows
                ->Show<TutorialProgressTextWindow>({.Message = "tutorial_306_text_15",
                                                    .Keys = {"Cancel", "Map"},
                                                    .CurrentAmount = 1500,
                                                    .TargetAmount = 2800})
                ->AsDisposable();
        });
        // A slot of its own, so this hint can stay while the windows above come and go.
        Switch(_view, std::make_shared<DisposableSlot>(), [this] {
            _hintView->ShowHint("tutorial_text_quest_hotfood");
            return Disposable::FromAction([view = _hintView] { view->HideHint(); });
        });
        _pointer->Clicked().Subscribe([this] { ShowNextPointer(); }).AddTo(Disposables());
    }

    /// The first click shows it, and the next one takes it away. There is one in each place.
    void Switch(const Ref<Button>& button, std::shared_ptr<DisposableSlot> place, std::function<Disposable()> show)
    {
        // The slot is asked at each click, not when the handler is made. Putting an empty
        // Disposable in it ends what it held.
        button->Clicked()
            .Subscribe([place, show = std::move(show)] { *place = place->IsActive() ? Disposable() : show(); })
            .AddTo(Disposables());
    }

    /// Over its own button, where a press ends it.
    void ShowNextPointer()
    {
        // Kinds repeat after 3 clicks and sides after 4, so 12 clicks go through every pair. With
        // a count of 5, the kind is 2 and the side is 1. The count goes up in the second line
        // only, so both use the same value.
        const auto kind = static_cast<PointerTypes>(_pointerCount % 3);
        const auto side = static_cast<Sides>(_pointerCount++ % 4);
        Client().WindowManager->Show<TutorialUIPointerWindow>(
            {.Target = PlaceOf(_pointer), .Pointer = kind, .BlockUI = true, .ArrowSide = side});
    }

    Ref<Button> _step;
    Ref<Button> _hint;
    Ref<Button> _progress;
    Ref<Button> _pointer;
    Ref<Button> _view;
    Ref<TutorialHintView> _hintView;

    int _pointerCount = 0;
};
DESCRIBE_TYPE(TutorialPage, Component, FIELD(_step), FIELD(_hint), FIELD(_progress), FIELD(_pointer), FIELD(_view),
              FIELD(_hintView));
}
}
