#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Engine/Tasks/Task.h"
#include "Shared/User/AuthCode.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
class AuthSystem;
struct CheckResponse;
class MoneyView;

enum class AuthState
{
    Linked,
    Reward,   ///< never linked, so that the first link pays
    Unlinked, ///< linked once, and no longer
};
DESCRIBE_ENUM(AuthState, Linked, Reward, Unlinked)

struct UserProfileLinkViewParams
{
    Ref<Game::AuthSystem> AuthSystem;
    Game::AuthCode AuthCode = Game::AuthCode::Platform;
};

/// One sign-in service, with the button that links the account to it or takes the link away.
class UserProfileLinkView final : public ClientInitializableComponent<UserProfileLinkViewParams>
{
    GAME_COMPONENT(UserProfileLinkView, UserProfileLinkViewParams)

private:
    void Init() override;
    Game::AuthCode Code() const;
    AuthState State() const;
    /// A loader covers the buttons until `flow` has ended.
    Task<> RunBusy(Task<> (UserProfileLinkView::*flow)());
    Task<> Link();
    Task<CheckResponse> CheckOwners();
    Task<> Unlink();

    Ref<Label> _titleText;
    Ref<MoneyView> _rewardView;
    Ref<Button> _linkButton;
    Ref<Button> _unlinkButton;
    Ref<SceneObject> _loaderAnchor;
    StateLooks<AuthState> _looks;

    bool _isBusy = false;
};
}
