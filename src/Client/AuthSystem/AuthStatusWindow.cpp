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
/// A damaged file of the game does not mend itself, so `CantLoadContent` is not among them.
bool MayPassByItself(ClientErrorType type)
{
    using enum ClientErrorType;
    return type == NoInternet || type == CantAuthToNakamaServer || type == NakamaReconnectionError ||
           type == CantParseContent || type == NakamaStorageError;
}

bool IsAscii(std::string_view text)
{
    return std::ranges::all_of(text, [](char letter) { return static_cast<unsigned char>(letter) < 0x80; });
}

/// A damaged file is told last, after those that lead to it. The window has room for it alone.
std::string_view WithoutFilesOnTheWay(std::string_view details)
{
    constexpr std::string_view Assets = "assets/";
    constexpr std::string_view Next = ": ";
    while (details.starts_with(Assets))
    {
        const size_t end = details.find(Next);
        if (end == details.npos || details.find(Assets, end) == details.npos)
            break;
        details.remove_prefix(end + Next.size());
    }
    return details;
}

/// Programs give their reasons in English. Where the window's own words are in another script, it tells only which file
/// such a reason names; the rest is in the log.
std::string ReadableDetails(const std::string& details, std::string_view caption)
{
    if (IsAscii(caption) || !IsAscii(details))
        return std::string(WithoutFilesOnTheWay(details));
    const size_t file = details.rfind("assets/");
    return file == details.npos ? "" : details.substr(file, details.find_first_of(" ,:", file) - file);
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
    // What is no failure of a link is told by a phrase of its own.
    if (error.Type == ClientErrorType::None)
    {
        texts.Message = localize(error.DetailedMessage);
        return texts;
    }
    const std::string caption = localize("error_detailed");
    if (const std::string details = ReadableDetails(error.DetailedMessage, caption); !details.empty())
        texts.Message += "\n" + caption + " " + details;
    return texts;
}
}
