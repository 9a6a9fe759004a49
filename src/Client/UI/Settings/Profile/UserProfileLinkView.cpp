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

void UserProfileLinkView::Init()
{
    const Content& content = *Client().Content;
    if (const WebContent::SocialNetworks* network = content.SocialNetworks.Find(EnumText(Code())))
    {
        TextLabelExtensions::Localize(_titleText, &content, network->Title).AddTo(Disposables());
        _rewardView->Init({std::string(content.UiSettings->HardMoneyCode), network->Reward}).AddTo(Disposables());
    }
    _looks.Show(State());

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

Task<> UserProfileLinkView::Link()
{
    const bool isFirstLink = State() == AuthState::Reward;
    const Task<LinkOutcome> linking = TryToLink();
    const LinkOutcome outcome = co_await linking;
    if (outcome == LinkOutcome::Restored)
        InputParams().AuthSystem->RestartGame(false);
    else if (outcome == LinkOutcome::Linked)
    {
        GetNotificationWindow()->RedesignBigNotifier(
            isFirstLink ? "settings_profile_notif_success_rewarded" : "settings_profile_notif_success", false);
        _looks.Show(State());
    }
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

Task<UserProfileLinkView::LinkOutcome> UserProfileLinkView::TryToLink()
{
    const Ref<AuthSystem> auth = InputParams().AuthSystem;
    const Task<bool> signIn = auth->Login(Code(), false);
    if (!co_await signIn)
        co_return LinkOutcome::NotLinked;
    const Task<CheckResponse> checking = CheckOwners();
    const CheckResponse owners = co_await checking;
    if (!owners.Success)
        co_return LinkOutcome::NotLinked;

    if (owners.IsFree())
    {
        const Task<bool> creating = auth->CreateSocialLink(Code(), false);
        const bool isCreated = co_await creating;
        Client().Analytics->SendLoginAction(Code(), isCreated);
        co_return isCreated ? LinkOutcome::Linked : LinkOutcome::NotLinked;
    }

    const auto question = UserProfileConflictWindow::AskWhetherToKeepLocal({owners.Local.value(), *owners.Remote});
    const std::optional<bool> keepsLocal = co_await question;
    if (!keepsLocal)
        co_return LinkOutcome::NotLinked;
    const Task<bool> moving = *keepsLocal ? auth->RebindSocialLink(Code()) : auth->RestoreSocialLink(Code());
    if (!co_await moving)
        co_return LinkOutcome::NotLinked;
    co_return *keepsLocal ? LinkOutcome::Linked : LinkOutcome::Restored;
}

Task<> UserProfileLinkView::Unlink()
{
    const Ref<AuthSystem> auth = InputParams().AuthSystem;
    const Task<bool> signIn = auth->Login(Code(), false);
    if (co_await signIn)
    {
        const Task<bool> removing = auth->RemoveSocialLink(Code());
        co_await removing;
    }
    auth->Logout(Code());
    _looks.Show(State());
}
}
