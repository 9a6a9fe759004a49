/*
 * Joins the labels and buttons of the status window to the `AuthStatusWindow` on the same object.
 * Texts come in through a subscription to `Texts`, and clicks go back as `Press` or `Dismiss`. The
 * subscriptions last from `OnEnabled` until the object is disabled.
 */
#include "Client/AuthSystem/AuthStatusView.h"

#include "Client/UI/Windows/BackKey.h"

namespace Game
{
DESCRIBE_TYPE(AuthStatusView, Component, FIELD(_titleText), FIELD(_messageText), FIELD(_buttonText),
              FIELD(_closeButton), FIELD(_retryButton), FIELD(_giveUpButton), FIELD(_giveUpText),
              FIELD(_showAnimation));

void AuthStatusView::OnEnabled()
{
    const Ref<AuthStatusWindow> window = GetSceneObject().Find<AuthStatusWindow>();
    window->Texts().Subscribe([this](const AuthStatusWindow::ShownTexts& texts) { Show(texts); }).AddTo(_subscriptions);
    _retryButton->Clicked()
        .Merge(_giveUpButton->Clicked())
        .Subscribe([window] { window->Press(); })
        .AddTo(_subscriptions);
    // The back key works even while the close button is hidden, so both go through `Dismiss`,
    // which ignores them when the texts cannot be dismissed.
    _closeButton->Clicked()
        .Merge(BackKey::Pressed(BackKey::Level::StatusWindow))
        .Subscribe([window] { window->Dismiss(); })
        .AddTo(_subscriptions);
    RestartSafe(_showAnimation);
}

void AuthStatusView::Show(const AuthStatusWindow::ShownTexts& texts)
{
    _titleText->SetPlainText(texts.Title);
    _messageText->SetPlainText(texts.Message);
    _buttonText->SetPlainText(texts.Button);
    // Both captions are set because either button may be the visible one.
    _giveUpText->SetPlainText(texts.Button);
    _closeButton->GetSceneObject().SetActive(texts.CanBeDismissed);
    _retryButton->GetSceneObject().SetActive(texts.CanBeDismissed);
    _giveUpButton->GetSceneObject().SetActive(!texts.CanBeDismissed);
}
}
