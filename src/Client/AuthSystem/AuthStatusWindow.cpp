#include "Client/AuthSystem/AuthStatusWindow.h"

#include "Engine/Base/Format.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"

namespace Game
{
using namespace Engine;

DESCRIBE_TYPE(AuthStatusWindow, Component, FIELD(_autoRetrySeconds));

namespace
{
bool MayPassByItself(ClientErrorType type)
{
    using enum ClientErrorType;
    return type == NoInternet || type == CantAuthToNakamaServer || type == NakamaReconnectionError ||
           type == CantParseContent || type == NakamaStorageError;
}
}

/// Keeps the window up while any error waits: also for one that a callback has just shown, and no longer for one whose
/// task was cancelled.
class AuthStatusWindow::Showing
{
public:
    explicit Showing(AuthStatusWindow& window) : _window(&window)
    {
        ++window._waitingCount;
        window.GetSceneObject().SetActive(true);
    }

    ~Showing()
    {
        if (_window && --_window->_waitingCount == 0)
            _window->GetSceneObject().SetActive(false);
    }

private:
    Ref<AuthStatusWindow> _window;
};

Task<> AuthStatusWindow::Show(ClientError error, std::function<void()> callback)
{
    _shown.Execute(error);
    if (!IsShown() || _texts.Value().CanBeDismissed)
        _texts.SetValue(TextsOf(error, _localize));
    Log::Info(Format("Connection status: {0} {1}", EnumText(error.Type), error.DetailedMessage));

    const Showing showing(*this);
    const Task<Unit> pressed = FirstValue(_pressed);
    if (_autoRetrySeconds && MayPassByItself(error.Type))
        co_await FirstOf(pressed, RealDelay(*_autoRetrySeconds));
    else
        co_await pressed;
    if (pressed.IsSucceeded())
        _retryButtonClicked.Execute(error);
    pressed.Cancel();
    if (callback)
        callback();
}

void AuthStatusWindow::Dismiss()
{
    if (_texts.Value().CanBeDismissed)
        Press();
}

AuthStatusWindow::ShownTexts AuthStatusWindow::TextsOf(const ClientError& error, const Localizer& localize)
{
    ShownTexts texts{
        .Title = localize(error.Category == ClientErrorCategory::Warning ? "starterror_title2" : "starterror_title"),
        .Message = error.GetDescription().empty() ? "" : localize(error.GetDescription()),
        .Button = localize(error.GetButtonKey()),
        .CanBeDismissed = error.Type != ClientErrorType::AccountBan,
    };
    if (!error.DetailedMessage.empty())
        texts.Message += "\n" + localize("error_detailed") + " " + error.DetailedMessage;
    return texts;
}
}
