#include "Client/UI/Settings/Profile/UserProfileWindow.h"

#include "Client/AuthSystem/AuthSystem.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Localization/LocalizedText.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Notices/SettleAndTell.h"
#include "Client/UI/Settings/Profile/SettingsProfileChangeNameWindow.h"
#include "Client/UI/Settings/Profile/UserProfileLinkView.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(UserProfileWindow, Window, FIELD(_moneyViews), FIELD(_platformLinkView), FIELD(_facebookLinkView),
              FIELD(_linksText), FIELD(_changeNicknameButton), FIELD(_nickNameLabel), FIELD(_genderButton),
              FIELD(_genderLabel), FIELD(_maleState), FIELD(_femaleState));

namespace
{
bool IsStoredAsMale()
{
    return Window::Client().User->ProfileSettings().GetCurrentGender() == GenderType::Male;
}

void CommitGender(const std::string& gender)
{
    UserProfileSettings& profile = Window::Client().User->ProfileSettings();
    const auto isChanged = [&profile, gender] { return profile.Gender().Value() == gender; };
    const auto keep = [gender] { Window::Client().LocalDataStorage->Settings.Gender.SetValue(gender); };
    SettleAndTell(*Window::Client().UserDiffHandler, profile.GenderChange(gender), isChanged, "settings_err_notsaved",
                  keep);
}
}

void UserProfileWindow::Init()
{
    const WebContent::UiSettings& money = *Client().Content->UiSettings;
    _moneyViews->Init({{std::string(money.HardMoneyCode), std::string(money.SoftMoneyCode)}}).AddTo(Disposables());
    _platformLinkView->Init({InputParams(), AuthCode::Platform}).AddTo(Disposables());
    _facebookLinkView->Init({InputParams(), AuthCode::Facebook}).AddTo(Disposables());
    InputParams()
        ->SocialNetworks()
        .OnChanged()
        .StartWith()
        .Subscribe([this] { ShowUseOfLinks(); })
        .AddTo(Disposables());

    Client()
        .User->Username()
        .Subscribe([this](const std::string& nickname) { _nickNameLabel->SetPlainText(nickname); })
        .AddTo(Disposables());
    OnClick(_changeNicknameButton, [this] { OpenChangeNickNameWindow(); });

    ShowGender(IsStoredAsMale());
    OnClick(_genderButton, [this] { ShowGender(!_isMale); });
    AtDispose([this] {
        if (Client().User && _isMale != IsStoredAsMale())
            CommitGender(std::string(_isMale ? PlayerRules::MaleGender : PlayerRules::FemaleGender));
    });
}

void UserProfileWindow::ShowUseOfLinks() const
{
    const bool isLinked =
        std::ranges::any_of(InputParams()->SocialNetworks(), [](const auto& network) { return network.Value; });
    _linksText->SetKey(isLinked ? "settings_profile_linked_text" : "settings_profile_links_text");
}

void UserProfileWindow::ShowGender(bool isMale)
{
    _isMale = isMale;
    RestartEither(isMale, _maleState, _femaleState);
    const char* const key = isMale ? "settings_profile_gendermale_btn" : "settings_profile_genderfemale_btn";
    _genderText.Dispose();
    _genderText = Client().LocalizationSystem->Localize(_genderLabel, key).AddTo(Disposables());
}

void UserProfileWindow::OpenChangeNickNameWindow()
{
    const UserProfileSettings& profile = Client().User->ProfileSettings();
    if (profile.IsAvailableChangeName())
        Client().WindowManager->Show<SettingsProfileChangeNameWindow>().AddTo(Disposables());
    else
        GetNotificationWindow()->InfoNotifierWithTime("settings_profile_changename_err_timer",
                                                      static_cast<double>(profile.GetTimeChangeName()));
}
}
