#include "Client/UI/Settings/Profile/UserProfileLinkView.h"

#include "Analytics/IAnalytics.h"
#include "Client/AuthSystem/AuthSystem.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Settings/Profile/UserProfileConflictWindow.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/NakamaClient.h"
#include "Shared/User/Parts/UserSocial.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(UserProfileLinkView, Component, FIELD(_titleText), FIELD(_rewardView), FIELD(_linkButton),
              FIELD(_unlinkButton), FIELD(_loaderAnchor), FIELD(_looks));

namespace
{
/// What the player has agreed to is done, and `conclude` hears whether it has worked, also if the window closes before.
Task<bool> SeeToItsEnd(Task<bool> change, std::function<void(bool)> conclude)
{
    std::ignore = ResultStream(change).Subscribe(std::move(conclude));
    return change;
}
}

void UserProfileLinkView::Init()
{
    const Content& content = *Client().Content;
    if (const WebContent::SocialNetworks* network = content.SocialNetworks.Find(EnumText(Code())))
    {
        TextLabelExtensions::Localize(_titleText, &content, network->Title).AddTo(Disposables());
        _rewardView->Init({std::string(content.UiSettings->HardMoneyCode), network->Reward}).AddTo(Disposables());
    }
    // The answer may come when the window has been left and opened again.
    InputParams()
        .AuthSystem->SocialNetworks()
        .OnChanged()
        .StartWith()
        .Subscribe([this] { _looks.Show(State()); })
        .AddTo(Disposables());

    _isBusy = false;
    const auto runOnClick = [this](const Ref<Button>& button, Task<> (UserProfileLinkView::*flow)()) {
        button->Clicked().Subscribe([this, flow] { RunBusy(flow).AddTo(Disposables()); }).AddTo(Disposables());
    };
    runOnClick(_linkButton, &UserProfileLinkView::Link);
    runOnClick(_unlinkButton, &UserProfileLinkView::Unlink);
}

AuthCode UserProfileLinkView::Code() const
{
    return AuthSystem::FilterCode(InputParams().AuthCode);
}

AuthState UserProfileLinkView::State() const
{
    if (const bool* isLinked = InputParams().AuthSystem->SocialNetworks().Find(Code()); isLinked && *isLinked)
        return AuthState::Linked;
    const bool wasLinked = std::ranges::count(Client().User->Social().LinkedAuth(), EnumText(Code())) > 0;
    return wasLinked ? AuthState::Unlinked : AuthState::Reward;
}

Task<> UserProfileLinkView::RunBusy(Task<> (UserProfileLinkView::*flow)())
{
    if (std::exchange(_isBusy, true))
        co_return;
    DisposableGroup busy;
    LoaderView::Cover(*_loaderAnchor).AddTo(busy);
    Disposable::FromAction([this] { _isBusy = false; }).AddTo(busy);
    const Task<> running = (this->*flow)();
    co_await running;
}

/// A server that is away has not refused, and is asked again once it is back.
Task<CheckResponse> UserProfileLinkView::CheckOwners()
{
    const Ref<NakamaClient> link = Client().NakamaClient;
    while (true)
    {
        const Task<CheckResponse> checking = InputParams().AuthSystem->CheckSocialLink(Code());
        const CheckResponse owners = co_await checking;
        if (owners.Success || link->IsReady())
            co_return owners;
        const Task<> isBack = WaitUntil([link] { return link->IsReady(); });
        co_await isBack;
    }
}

Task<> UserProfileLinkView::Link()
{
    const Ref<AuthSystem> auth = InputParams().AuthSystem;
    const auto tell = [isFirstLink = State() == AuthState::Reward](bool isLinked) {
        if (isLinked)
            GetNotificationWindow()->RedesignBigNotifier(
                isFirstLink ? "settings_profile_notif_success_rewarded" : "settings_profile_notif_success", false);
    };
    const Task<bool> signIn = auth->Login(Code(), false);
    if (!co_await signIn)
        co_return;
    const Task<CheckResponse> checking = CheckOwners();
    const CheckResponse owners = co_await checking;
    if (!owners.Success)
        co_return;

    if (owners.IsFree())
    {
        const auto report = [tell, code = Code()](bool isCreated) {
            Client().Analytics->SendLoginAction(code, isCreated);
            tell(isCreated);
        };
        const Task<bool> creating = SeeToItsEnd(auth->CreateSocialLink(Code(), false), report);
        co_await creating;
        co_return;
    }

    const auto question = UserProfileConflictWindow::AskWhetherToKeepLocal({owners.Local.value(), *owners.Remote});
    const std::optional<bool> keepsLocal = co_await question;
    if (!keepsLocal)
        co_return;
    if (*keepsLocal)
    {
        const Task<bool> rebinding = SeeToItsEnd(auth->RebindSocialLink(Code()), tell);
        co_await rebinding;
        co_return;
    }
    // This device then belongs to the account that has the link, and what is ridden on the present one would be lost.
    const auto restart = [auth](bool isRestored) {
        if (isRestored)
            auth->RestartGame(false);
    };
    const Task<bool> restoring = SeeToItsEnd(auth->RestoreSocialLink(Code()), restart);
    co_await restoring;
}

Task<> UserProfileLinkView::Unlink()
{
    const Ref<AuthSystem> auth = InputParams().AuthSystem;
    const Task<bool> signIn = auth->Login(Code(), false);
    if (co_await signIn)
    {
        const Task<bool> removing = Detached(auth->RemoveSocialLink(Code()));
        co_await removing;
    }
    auth->Logout(Code());
}
}
