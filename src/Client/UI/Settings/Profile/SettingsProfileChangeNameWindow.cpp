#include "Client/UI/Settings/Profile/SettingsProfileChangeNameWindow.h"

#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Input/Input.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/Settle.h"
#include "Shared/User/User.h"
#include "Shared/User/UserDiffHandler.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(SettingsProfileChangeNameWindow, Window, FIELD(_nameInputField), FIELD(_descriptionText),
              FIELD(_warningHintText), FIELD(_confirmButton));

namespace
{
constexpr std::string_view ErrorNickAlreadyUsed = "ERR_PROFILE_NICK_ALREADY_USED";

bool IsAllowedInNickname(char letter)
{
    return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9') ||
           letter == '_';
}

/// Goes on if the player leaves the window meanwhile. The phrase that tells why the server has not taken the name;
/// empty if it has.
Task<std::string_view> ChangeNickname(UserDiffHandler& server, std::string nickname)
{
    const ClientServices& client = Window::Client();
    UserProfileSettings& profile = client.User->ProfileSettings();
    const RpcCall call = profile.NickChange(nickname);
    const Task<bool> settled =
        Settle(server, call, [&profile, nickname] { return profile.NickName().Value() == nickname; });
    const bool isChanged = co_await settled;
    if (isChanged)
    {
        client.LocalDataStorage->Settings.Nickname.SetValue(nickname);
        co_return {};
    }
    const std::string_view fault = call.Result().Error == ErrorNickAlreadyUsed
                                       ? "settings_profile_changename_err_busy"
                                       : "settings_profile_changename_err_unknown";
    if (!client.WindowManager->IsWindowOpened<SettingsProfileChangeNameWindow>())
        GetNotificationWindow()->ErrorNotifier(std::string(fault));
    co_return fault;
}
}

std::string_view NicknameFault(std::string_view nickname, int minLength, int maxLength)
{
    const int length = Text::CharacterCount(nickname);
    if (length < minLength)
        return "settings_profile_changename_err_short";
    if (length > maxLength)
        return "settings_profile_changename_err_long";
    if (nickname.empty() || !std::ranges::all_of(nickname, IsAllowedInNickname))
        return "settings_profile_changename_err_wrong";
    return {};
}

void SettingsProfileChangeNameWindow::Init()
{
    const WebContent::ProfileSettings& limits = *Client().Content->ProfileSettings;
    Localize(_descriptionText, "settings_profile_changename_text",
             {limits.NickMinimalLength, limits.NickMaximalLength});
    _isSending = false;
    _nameInputField->SetText(Client().User->Username().Value());
    ShowHint({});

    _nameInputField->Changed().Subscribe([this] { ShowHint({}); }).AddTo(Disposables());
    const auto confirm = [this] { Confirm().AddTo(Disposables()); };
    // The key that ends the edit is the one that leaves the window, so it does both.
    _nameInputField->EditEnded()
        .Subscribe([this](const std::string& text) {
            if (std::ranges::count(Input::Keystrokes(), Key::Escape, &Keystroke::Key) > 0)
                Close();
            else
                Check(text);
        })
        .AddTo(Disposables());
    _nameInputField->Submitted().Subscribe(confirm).AddTo(Disposables());
    OnClick(_confirmButton, confirm);
    State().When(WindowState::Shown).Subscribe([this] { _nameInputField->BeginEdit(); }).AddTo(Disposables());
}

bool SettingsProfileChangeNameWindow::Check(std::string_view nickname)
{
    const WebContent::ProfileSettings& limits = *Client().Content->ProfileSettings;
    const std::string_view fault = NicknameFault(nickname, limits.NickMinimalLength, limits.NickMaximalLength);
    ShowHint(fault);
    return fault.empty();
}

void SettingsProfileChangeNameWindow::ShowHint(std::string_view key)
{
    _hint.Dispose();
    _hint = Client().LocalizationSystem->Localize(_warningHintText, key).AddTo(Disposables());
}

Task<> SettingsProfileChangeNameWindow::Confirm()
{
    if (_isSending)
        co_return;
    const Task<bool> trying = TryNickname();
    if (co_await trying)
    {
        Close();
        co_return;
    }
    // The key that confirmed ends the edit only after this.
    co_await NextFrame();
    _nameInputField->BeginEdit();
}

Task<bool> SettingsProfileChangeNameWindow::TryNickname()
{
    std::string nickname = _nameInputField->GetText();
    std::erase(nickname, ' ');
    _nameInputField->SetText(nickname);
    if (!Check(nickname))
        co_return false;

    if (nickname != Client().User->Username().Value())
    {
        _isSending = true;
        DisposableGroup loader;
        LoaderView::Cover(_confirmButton->GetSceneObject()).AddTo(loader);
        const auto changing = Detached(ChangeNickname(*Client().UserDiffHandler, nickname));
        const std::string_view fault = co_await changing;
        _isSending = false;
        if (!fault.empty())
        {
            ShowHint(fault);
            co_return false;
        }
    }
    co_return true;
}
}
