/*
 * Sorts every window that the pool spawns: one that belongs to the player's place goes to the
 * layer manager, any other onto a waiting list. A change of place layers the waiting windows that
 * are now due and switches the garage and city containers. The back key and the keys that open
 * certain windows both end in `PressBackKey`, which acts on the one window that the layer manager
 * names. While a modal or full-screen window is on top, `_menuInput` holds the key focus.
 */
#include "Client/UI/Windows/WindowManager.h"

#include "Client/UI/Windows/BackKey.h"
#include "Client/UI/Windows/KeyFocus.h"
#include "Engine/Input/Input.h"
#include "Engine/Input/InputBindings.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
WindowTypes WindowTypeOf(UserActiveState place)
{
    switch (place)
    {
    case UserActiveState::InGarage: return WindowTypes::GarageWindow;
    case UserActiveState::InCity: return WindowTypes::CityWindow;
    }
    // A place outside the two cases gives `CommonWindow`, which leaves both containers shown.
    return WindowTypes::CommonWindow;
}

/// What the riding display opens by a key closes by the same one. The buttons are those of "settings/Input".
constexpr std::pair<std::string_view, std::string_view> OpeningKeys[] = {{"BackToTheGarageWindow", "BackToGarage"},
                                                                         {"DailyTaskWindow", "DailyTasks"},
                                                                         {"DistrictProgressWindow", "DistrictGoals"},
                                                                         {"MapWindow", "Map"}};

/// The keys themselves, as the display's buttons rest while a window is open.
bool WasOpeningKeyPressed(const Ref<Window>& top)
{
    const auto wasPressed = [](std::string_view button) {
        const std::vector<Key>& keys = Catalogue::Get<InputBindings>("settings/Input")->ButtonNamed(button).Keys;
        return std::ranges::any_of(keys, [](Key key) { return Input::WasPressed(key); });
    };
    // The name is compared first, so the bindings are looked up only for a window that has an
    // opening key.
    return top && std::ranges::any_of(OpeningKeys, [&](const auto& opening) {
               return opening.first == top->WindowName() && wasPressed(opening.second);
           });
}
}

WindowManager::WindowManager(WindowPool& windowPool) : _windowPool(&windowPool)
{
    windowPool.OnWindowSpawned()
        .Subscribe([this](Ref<Window> window) { OnWindowSpawned(*window); })
        .AddTo(_disposables);
    windowPool.OnWindowDespawned()
        .Subscribe([this](Ref<Window> window) { OnWindowDespawned(*window); })
        .AddTo(_disposables);
    BackKey::Pressed(BackKey::Level::Windows).Subscribe([this] { PressBackKey(); }).AddTo(_disposables);
    // Filtered by the back key's window, so a map that is covered by a modal window does not react
    // to its key.
    Streams::EveryFrame()
        .Filter([this] { return WasOpeningKeyPressed(_layerManager.BackKeyWindow()); })
        .Subscribe([this] { PressBackKey(); })
        .AddTo(_disposables);
    Streams::Merge(TopModalWindow(), TopFullScreenWindow())
        .Subscribe([this] { UpdateMenuInput(); })
        .AddTo(_disposables);
}

WindowManager::~WindowManager()
{
    Dispose();
}

void WindowManager::Dispose()
{
    // The destructor calls this again after an explicit `Dispose`.
    if (_disposables.IsDisposed())
        return;
    // The windows go while the pool's despawn stream is still subscribed, so each one leaves the
    // layers or the waiting list in the usual way. The subscriptions are ended last.
    _layerManager.RemoveAllWindows();
    // Walks a copy, because disposing a window makes `OnWindowDespawned` erase it from
    // `_waitingWindows`.
    for (const Ref<Window>& window : std::vector(_waitingWindows))
        if (window)
            window->Dispose();
    if (_windowPool)
        _windowPool->Dispose();
    _disposables.Dispose();
}

bool WindowManager::IsWindowOpened(std::string_view windowName) const
{
    return _layerManager.IsWindowOpened(windowName, false);
}

bool WindowManager::BelongsHere(const Window& window) const
{
    return window.WindowType() == WindowTypes::CommonWindow || window.WindowType() == _activeWindowType;
}

void WindowManager::OnWindowSpawned(Window& window)
{
    if (BelongsHere(window))
        return _layerManager.AddWindow(window);

    _waitingWindows.push_back(&window);
    // Until the place is known the containers are all shown, and the window has no rank among the others.
    window.SetInteractable(false);
    window.SetVisible(false);
    // So may a reward whose reply comes when the player has gone.
    if (_activeWindowType == WindowTypes::GarageWindow)
        Log::Info(
            Format("The city window '{0}' was opened in the garage, and waits until the player is back in the city. "
                   "A window for both places must be a CommonWindow.",
                   window.WindowName()));
}

void WindowManager::OnWindowDespawned(Window& window)
{
    // A window is either waiting or layered. Nothing erased means that it was layered; asking the
    // layers to remove a waiting one would log an error.
    if (std::erase(_waitingWindows, Ref(&window)) == 0)
        _layerManager.RemoveWindow(window);
}

Disposable WindowManager::SubscribeToUserActiveState(const Observable<UserActiveState>& userActiveState)
{
    // Ends with the returned handle or with the manager, whichever goes first.
    return userActiveState.Subscribe([this](UserActiveState state) { OnUserActiveStateChanged(state); })
        .AddTo(_disposables);
}

void WindowManager::OnUserActiveStateChanged(UserActiveState state)
{
    // Set first, as `BelongsHere` reads it when the waiting windows are searched. They are layered
    // before their container is shown, so they appear with their rank and visibility already
    // settled.
    _activeWindowType = WindowTypeOf(state);
    LayerWaitingWindows();
    for (const WindowTypes type : {WindowTypes::GarageWindow, WindowTypes::CityWindow})
        _windowPool->ContainerOf(type).SetActive(_activeWindowType == type ||
                                                 _activeWindowType == WindowTypes::CommonWindow);
}

void WindowManager::LayerWaitingWindows()
{
    // Searched anew each time, because layering one may open or dispose others.
    const auto isDue = [this](const Ref<Window>& window) { return window && BelongsHere(*window); };
    for (auto due = std::ranges::find_if(_waitingWindows, isDue); due != _waitingWindows.end();
         due = std::ranges::find_if(_waitingWindows, isDue))
    {
        Window& window = **due;
        // Taken off the list before it is layered: `AddWindow` may dispose it, and
        // `OnWindowDespawned` must then look for it in the layers. The reference was taken
        // beforehand because erasing invalidates `due`.
        _waitingWindows.erase(due);
        _layerManager.AddWindow(window);
    }
}

void WindowManager::UpdateMenuInput()
{
    // The new hold is taken before the assignment replaces the old one. With no other takers the
    // count goes from 1 to 2 and back to 1, so the focus is not lost for a moment when one window
    // follows another.
    _menuInput = TopModalWindow().Value() || TopFullScreenWindow().Value() ? KeyFocus::Take() : Disposable();
}

void WindowManager::PressBackKey()
{
    // Looked up at the time of the press, since an earlier subscriber may have closed or covered
    // the window.
    const Ref<Window> window = _layerManager.BackKeyWindow();
    if (!window)
        return;
    // In a frame that is longer than the window takes to go, the display would take the same press for its menu.
    Input::UseUp("Cancel");
    window->OnHardwareCloseButtonClicked();
}
}
