/*
 * Opens and closes the debug window and keeps one tab's page active at a time. Closing by button,
 * page request, back key or toggle key goes through `SetVisible`, which also holds the back key's
 * subscription. Client and world events are passed on to the pages of all tabs, active or not.
 */
#include "Client/DebugWindow/DebugWindow.h"

#include "Client/DebugWindow/DebugPage.h"
#include "Client/UI/BikeControls/BikeMonitor.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Windows/BackKey.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Toggle.h"
#include "Engine/Input/Input.h"

namespace Game
{
DESCRIBE(DebugWindow::Tab, FIELD(Content), FIELD(TabToggle));
DESCRIBE_TYPE(DebugWindow, Component, FIELD(_content), FIELD(_closeButton), FIELD(_tabs));

void DebugWindow::OnCreated()
{
    _closeButton->Clicked().Subscribe([this] { SetVisible(false); }).AddTo(_subscriptions);
    for (const Tab& tab : _tabs)
    {
        tab.Content->OnRequestDebugWindowClose().Subscribe([this] { SetVisible(false); }).AddTo(_subscriptions);
        // The handler keeps a reference into `_tabs`, and `Select` compares addresses, so the
        // vector must not be resized or reordered after this.
        tab.TabToggle->Changed().Subscribe([this, &tab] { Select(tab); }).AddTo(_subscriptions);
        tab.Content->GetSceneObject().SetActive(tab.TabToggle->IsOn());
    }
    SetVisible(false);
}

void DebugWindow::Select(const Tab& selected) const
{
    for (const Tab& tab : _tabs)
    {
        // Set without notice, as a notice would lead back into this method through the toggle's
        // subscription.
        tab.TabToggle->SetOn(&tab == &selected, Notify::No);
        tab.Content->GetSceneObject().SetActive(&tab == &selected);
    }
}

void DebugWindow::SetVisible(bool isVisible)
{
    _isVisible = isVisible;
    _content->SetActive(isVisible);
    const auto close = [this] {
        Input::UseUp("Cancel"); // or it would open the game's menu too
        SetVisible(false);
    };
    // Hiding replaces the subscription with an empty one, so the hidden window leaves the back key
    // to others.
    _backKey = isVisible ? BackKey::Pressed(BackKey::Level::DebugWindow).Subscribe(close) : Disposable();
}

void DebugWindow::OnFrame()
{
    if (Input::WasPressed("ToggleDebugWindow"))
        SetVisible(!_isVisible);
    else
        ReadGesture();
    if (_worldDebugContext && Input::WasPressed("ToggleBikeMonitor"))
    {
        SceneObject& monitor = _worldDebugContext->World.Scene.Hud->BikeUiProvider().BikeMonitor().GetSceneObject();
        monitor.SetActive(!monitor.IsActive());
    }
}

// Four touches must last for more than 0.1 seconds without a break. With frames of 0.03 seconds
// the sum reaches 0.12 on the fourth one and opens the window; a frame with fewer touches starts
// it from 0 again.
void DebugWindow::ReadGesture()
{
    constexpr int Fingers = 4;
    constexpr float TapsDuration = 0.1f;
    if (_isVisible || std::ssize(Input::Touches()) < Fingers)
    {
        _fourTapsDuration = 0;
        return;
    }
    // Real time, or the window could not be opened while game time stands still.
    _fourTapsDuration += Time::UnscaledDelta();
    if (_fourTapsDuration > TapsDuration)
        SetVisible(true);
}

void DebugWindow::OnClientInitialized()
{
    for (const Tab& tab : _tabs)
        tab.Content->Init();
}

void DebugWindow::OnWorldLoaded(const WorldServices& world)
{
    _worldDebugContext.reset();
    // The context refers to `world`, which must stay alive until the unload.
    _worldDebugContext.emplace(world);
    for (const Tab& tab : _tabs)
        tab.Content->OnWorldLoaded(*_worldDebugContext);
}

void DebugWindow::OnWorldUnloaded()
{
    // The pages drop their pointers to the context before it is destroyed below.
    for (const Tab& tab : _tabs)
        tab.Content->OnWorldUnloaded();
    _worldDebugContext.reset();
}
}
