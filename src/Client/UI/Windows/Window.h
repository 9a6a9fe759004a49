#pragma once

#include "Client/ClientDependenciesAsset.h"
#include "Client/UI/Localization/PhraseValue.h"
#include "Client/UI/TweenKit/TweenShowHideAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/LifeCycle.h"

namespace Game
{
class PriorityRaycaster;

enum class WindowState
{
    Showing, ///< its show animation runs
    Shown,
    Closing, ///< its hide animation runs
    Closed,
};
DESCRIBE_ENUM(WindowState, Showing, Shown, Closing, Closed)

/// Higher layers lie over lower ones. The value is the first sorting order given in the layer.
enum class WindowLayer
{
    Default = 1000,
    InputBlocker = 2900,
    GameplayOverlay = 4000,
    CityLoadingWindow = 5000,
    Disconnect = 9998,
};

/// Where a window can be seen. Opened anywhere else, it waits unseen until the player gets there.
enum class WindowTypes
{
    CommonWindow, ///< anywhere
    GarageWindow,
    CityWindow,
};
DESCRIBE_ENUM(WindowTypes, CommonWindow, GarageWindow, CityWindow)

/// A screen, pop-up or overlay on a canvas of its own. It comes from the `WindowPool` and goes back there; what it does
/// in between is one showing. Derive from `TypedWindow`; see docs/windows.md.
class Window : public Component, public LifeCycle
{
    RECORD(Window)

    static const ClientDependenciesAsset& Client() { return ClientDependenciesAsset::Instance(); }

    /// The name in the class's `DESCRIBE_TYPE`.
    std::string_view WindowName() const;

    // These may depend on the record, which is still empty when the window gets its layer.

    virtual WindowTypes WindowType() const = 0;
    virtual WindowLayer Layer() const { return WindowLayer::Default; }
    /// Whether the windows below it take no input.
    virtual bool IsModal() const { return true; }
    /// Whether the windows below it are hidden while it is `Shown`.
    virtual bool IsFullScreen() const { return true; }
    virtual bool IsCloseByHardwareButtonAllowed() const { return true; }

    const ReadOnlyProperty<WindowState>& State() const { return _state; }
    const ReadOnlyProperty<bool>& IsVisible() const { return _isVisible; }
    /// Fires once, when the present showing ends; at once if it has. A listener's lease still holds, to read an answer.
    Observable<Unit> OnClosed() const;
    /// Changes when the window is handed out, and again when it is handed back.
    int ShowingSerial() const { return _showingSerial; }

    /// Plays the hide animation and disposes. Ends with the showing, or at once if the window is already closing.
    Task<> Close();
    /// Ends the showing without an animation. An override calls this last.
    void Dispose() override;
    virtual void OnHardwareCloseButtonClicked();

    bool HasCloseButton() const;
    /// In pixels; none without a close button.
    std::optional<Rect> CloseButtonScreenRect() const;

    // The layer manager calls these.

    int SortingLayer() const;
    void SetSortingLayer(int order);
    bool IsInteractable() const;
    void SetInteractable(bool interactable);
    virtual void SetVisible(bool isVisible);

    /// Finds the parts that the template does not name. A class with its own `OnLoaded` calls this one.
    void OnLoaded();

protected:
    Window();
    ~Window() override;

    /// Fills the views from `InputParams()`. The show animation has begun.
    void Init() override = 0;
    /// Closes the window. Override it where the window must ask first, report an outcome or refuse.
    virtual void OnCloseButtonClicked() { Close(); }

    // Both last until the showing ends.
    void OnClick(const Ref<Button>& button, std::function<void()> handler);
    void Localize(const Ref<Label>& label, std::string_view key, PhraseValues values = {});

    /// Wraps every stream that a window offers, so that who opened it hears nothing of the next showing.
    template <class T>
    Observable<T> ForThisShowing(const Observable<T>& stream) const
    {
        return stream.TakeUntil(HandedBack());
    }

    // An override of either calls the one here.
    void OnCreated() override;
    void OnDestroyed() override;

    void ShowInternal();

private:
    friend class WindowPool;

    void BeginShowing(std::function<void()> handBack);
    Task<> PlayShowAnimation();
    Task<> PlayCloseAnimation();
    /// The end of the present showing, after its `Disposables()` have gone.
    Observable<int> HandedBack() const;
    Task<> WaitForHandBack();

    /// Left out of a template: the animations on the children "Show" and "Hide".
    std::optional<TweenShowHideAnimation> _showHideAnimation;
    /// Left out of a template: the first button on an object named "CloseButton".
    Ref<Button> _closeButton;

    Ref<Canvas> _canvas;
    Ref<CanvasGroup> _canvasGroup;
    Ref<PriorityRaycaster> _raycaster;
    ReactiveProperty<bool> _isVisible;
    ReactiveProperty<WindowState> _state{WindowState::Showing};
    /// Carries the serial of the showing that has ended.
    ReactiveCommand<int> _disposed;
    int _showingSerial = 0;
};
}
