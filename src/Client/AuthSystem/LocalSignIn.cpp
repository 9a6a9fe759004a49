/*
 * Puts one question window behind both local sign-in services for as long as the returned
 * `Disposable` is held.
 */
#include "Client/AuthSystem/LocalSignIn.h"

#include "Client/UI/Windows/QuestionWindow.h"
#include "Engine/Device/LocalServices.h"

namespace Game
{
namespace
{
Task<bool> AskPlayer()
{
    const auto question = QuestionWindow::Ask({.TitleKey = "signin_card_title",
                                               .TextKey = "signin_card_text",
                                               .YesKey = "signin_card_btn",
                                               .NoKey = "common_cancel"});
    const std::optional<bool> answer = co_await question;
    // A question that ends without an answer counts as a refusal.
    co_return answer.value_or(false);
}
}

Disposable LocalSignIn::Connect()
{
    LocalServices& services = LocalServices::Instance();
    services.StoreSignIn.Ask = AskPlayer;
    services.SocialNetwork.Ask = AskPlayer;
    // Both hooks sit on the shared instance, so they stay set until this action clears them.
    return Disposable::FromAction([&services] {
        services.StoreSignIn.Ask = nullptr;
        services.SocialNetwork.Ask = nullptr;
    });
}
}
