/*
 * Runs a window through its showings. `BeginShowing` marks the start, `ShowInternal` plays the
 * show animation and fills the window, `Close` plays the hide animation, and `Dispose` ends the
 * showing and runs the hand-back callback. `_showingSerial` ties these steps together: it rises at
 * the start and at the end of a showing, so a step that kept the old number knows that its showing
 * is over. What a showing subscribes to or starts goes into `Disposables()`, which `Dispose`
 * clears before the hand-back.
 */
#include "Client/UI/Windows/Window.h"

#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Windows/PriorityRaycaster.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/DisposeUtils.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_DERIVED(Window, Component, FIELD(_showHideAnimation), FIELD(_closeButton));

namespace
{
Ref<TweenAnimation> AnimationOnChild(const SceneObject& window, std::string_view name)
{
    const SceneObject* child = window.FindChild(name);
    return child ? child->Find<TweenAnimation>() : nullptr;
}

bool IsCloseButton(Component& component)
{
    return component.GetSceneObject().Name() == "CloseButton" && SceneObject::Is<Button>(component);
}
}

Window::Window() = default;
Window::~Window() = default;

std::string_view Window::WindowName() const
{
    return GetType()->Desc.Name;
}

void Window::OnLoaded()
{
    const SceneObject& object = GetSceneObject();
    _canvas = object.Find<Canvas>();
    _canvasGroup = object.Find<CanvasGroup>();
    _raycaster = object.Find<PriorityRaycaster>();
    // Inactive objects are searched too, so a close button that the template keeps hidden is still
    // found.
    if (!_closeButton)
        _closeButton = static_cast<Button*>(object.FindBelow(IsCloseButton, Inactive::Include));
    if (!_showHideAnimation)
        _showHideAnimation.emplace(AnimationOnChild(object, "Show"), AnimationOnChild(object, "Hide"));
}

void Window::OnCreated()
{
    if (_canvas)
        _canvas->SetOwnSorting(true);
    else
        Log::Error("Window " + GetSceneObject().Name() + " has no Canvas component", this);
}

void Window::OnDestroyed()
{
    DisposeUtils::EnsureIsDisposed(*this, GetSceneObject());
    // Drops the hand-back callback, so that nothing later hands back an object that is being
    // destroyed.
    SetOnDispose(nullptr);
    Disposables().Dispose();
    EndUse();
}

void Window::BeginShowing(std::function<void()> handBack)
{
    // Here already, or to whoever hears of the hand-out a window that was used before would seem to be closed.
    _state.SetValue(WindowState::Showing);
    // The first showing has serial 1 and its end makes it 2; the second has 3. No two showings of
    // one object share a number.
    ++_showingSerial;
    SetOnDispose(std::move(handBack));
}

// Whoever hears of a change may end this showing and begin the next on the same object, so after every notification the
// sequences below check that the showing is still theirs.

void Window::ShowInternal()
{
    const int serial = _showingSerial;
    GetSceneObject().SetActive(true);
    if (!_canvas)
        return Dispose();
    if (_closeButton)
        OnClick(_closeButton, [this] { OnCloseButtonClicked(); });

    const Task<> animation = PlayShowAnimation();
    if (serial != _showingSerial)
        return;
    // Added only after the check: had a listener begun the next showing, this animation would land
    // in that showing's group.
    animation.AddTo(Disposables());

    try
    {
        Init();
    }
    catch (const std::exception& error)
    {
        // Half filled, it might have no working way out.
        Log::Error(Format("Window {0} could not be shown: {1}", WindowName(), error.what()), this);
        // `Init` may have ended the showing itself before it threw; disposing then would hit the
        // next one.
        if (serial == _showingSerial)
            Dispose();
    }
}

Task<> Window::PlayShowAnimation()
{
    const int serial = _showingSerial;
    if (_state.Value() != WindowState::Showing)
        co_return;
    const Task<> animation = _showHideAnimation->SetVisible(true, false);
    co_await animation;
    // A `Close` during the animation has already set `Closing`, which must not be turned back into
    // `Shown`.
    if (serial == _showingSerial && _state.Value() == WindowState::Showing)
        _state.SetValue(WindowState::Shown);
}

Task<> Window::Close()
{
    if (_state.Value() == WindowState::Closing || _state.Value() == WindowState::Closed)
        return {};

    const int serial = _showingSerial;
    // Listens before the hide animation starts, because an animation that ends at once would hand
    // the window back inside the next call. This wait stays out of `Disposables()`, as clearing
    // them would cancel it just before the end it waits for.
    const Task<> ended = WaitForHandBack();
    const Task<> animation = PlayCloseAnimation();
    if (serial == _showingSerial)
        animation.AddTo(Disposables());
    return ended;
}

Observable<int> Window::HandedBack() const
{
    return _disposed.When(_showingSerial);
}

Task<> Window::WaitForHandBack()
{
    co_await FirstValue(HandedBack());
}

Task<> Window::PlayCloseAnimation()
{
    const int serial = _showingSerial;
    if (IsModal())
        SetInteractable(false);
    _state.SetValue(WindowState::Closing);
    if (serial != _showingSerial)
        co_return;

    // A window that lay covered has its canvas switched off, and its hide animation would not be
    // seen. This goes past `SetVisible`, so `IsVisible` keeps its value.
    _canvas->SetEnabled(true);
    const Task<> animation = _showHideAnimation->SetVisible(false, false);
    co_await animation;
    if (serial == _showingSerial)
        _state.SetValue(WindowState::Closed);
    // Checked a second time, because a listener to `Closed` may have disposed the window already.
    if (serial == _showingSerial)
        Dispose();
}

// Listeners hear `Closed` while the serial still holds, so their leases can read an answer. If one
// of them disposes the window again, the inner call finishes the work and the outer one stops at a
// check.
void Window::Dispose()
{
    const int serial = _showingSerial;
    ResetParams();
    _state.SetValue(WindowState::Closed);
    if (serial == _showingSerial)
        Disposables().Clear();
    if (serial != _showingSerial)
        return;

    // Raised before the callback, so that leases on this showing already read as none when the
    // window goes back. The listeners to `_disposed` still get the old number.
    ++_showingSerial;
    RunDisposeCallback();
    _disposed.Execute(serial);
}

void Window::OnHardwareCloseButtonClicked()
{
    if (!IsCloseByHardwareButtonAllowed())
        return;
    if (const auto button = _closeButton.As<ButtonAnimation>())
        button->ShowPress();
    // Takes the same path as a click, so an override that asks first or refuses also holds for the
    // key.
    OnCloseButtonClicked();
}

Observable<Unit> Window::OnClosed() const
{
    return _state.When(WindowState::Closed).First().AsUnit();
}

bool Window::HasCloseButton() const
{
    return _closeButton && _closeButton->IsRunning();
}

std::optional<Rect> Window::CloseButtonScreenRect() const
{
    return _closeButton ? std::optional(_closeButton->GetRect().WorldRect()) : std::nullopt;
}

int Window::SortingLayer() const
{
    return _canvas ? _canvas->SortingOrder() : 0;
}

// Drawing and hit testing get the same order; otherwise a covered window could take the pointer
// from the one above it.
void Window::SetSortingLayer(int order)
{
    if (_canvas)
        _canvas->SetSortingOrder(order);
    if (_raycaster)
        _raycaster->SetSortOrder(order);
}

bool Window::IsInteractable() const
{
    return !_canvasGroup || _canvasGroup->IsInteractable();
}

void Window::SetInteractable(bool interactable)
{
    if (_canvasGroup)
        _canvasGroup->SetInteractable(interactable);
}

void Window::SetVisible(bool isVisible)
{
    if (_canvas)
        _canvas->SetEnabled(isVisible);
    _isVisible.SetValue(isVisible);
}

void Window::OnClick(const Ref<Button>& button, std::function<void()> handler)
{
    button->Clicked().Subscribe(std::move(handler)).AddTo(Disposables());
}

void Window::Localize(const Ref<Label>& label, std::string_view key, PhraseValues values)
{
    TextLabelExtensions::Localize(label, Client().Content, key, std::move(values)).AddTo(Disposables());
}
}
