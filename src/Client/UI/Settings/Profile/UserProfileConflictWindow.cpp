#include "Client/UI/Settings/Profile/UserProfileConflictWindow.h"

#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Windows/AnswerOf.h"
#include "Client/UI/Windows/QuestionWindow.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE(ConflictSide, FIELD(Name), FIELD(Money), FIELD(Button), FIELD(Selected), FIELD(NotSelected));
DESCRIBE_TYPE(UserProfileConflictWindow, Window, FIELD(_local), FIELD(_remote), FIELD(_nopeButton), FIELD(_yeapButton));

Task<std::optional<bool>> UserProfileConflictWindow::AskWhetherToKeepLocal(Params accounts)
{
    const auto choice = AnswerOf(Client().WindowManager->Show<UserProfileConflictWindow>(accounts),
                                 &UserProfileConflictWindow::_answer);
    const std::optional<bool> isLocal = co_await choice;
    if (!isLocal)
        co_return std::nullopt;

    const auto question = QuestionWindow::Ask({
        .TitleKey = *isLocal ? "settings_profile_soc_conflict_new_title" : "settings_profile_soc_conflict_old_title",
        .TextKey = *isLocal ? "settings_profile_soc_conflict_new_text" : "settings_profile_soc_conflict_old_text",
        .Subject = (*isLocal ? accounts.Local : accounts.Remote).Username,
        .YesKey = "common_yes",
        .NoKey = "common_cancel",
    });
    const std::optional<bool> isSure = co_await question;
    co_return isSure == true ? isLocal : std::nullopt;
}

void UserProfileConflictWindow::Init()
{
    InitSide(_local, InputParams().Local, true);
    InitSide(_remote, InputParams().Remote, false);
    Select(true);

    _answer.reset();
    OnClick(_nopeButton, [this] { Close(); });
    OnClick(_yeapButton, [this] {
        _answer = _isLocal;
        Close();
    });
}

void UserProfileConflictWindow::InitSide(const ConflictSide& side, const CheckResponse::UserData& account, bool isLocal)
{
    side.Name->SetPlainText(account.Username);
    side.Money->Init({std::string(Client().Content->UiSettings->SoftMoneyCode), account.Soft}).AddTo(Disposables());
    OnClick(side.Button, [this, isLocal] { Select(isLocal); });
}

void UserProfileConflictWindow::Select(bool isLocal)
{
    _isLocal = isLocal;
    RestartEither(isLocal, _local.Selected, _local.NotSelected);
    RestartEither(!isLocal, _remote.Selected, _remote.NotSelected);
}
}
