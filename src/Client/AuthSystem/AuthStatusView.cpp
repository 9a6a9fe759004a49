#include "Client/AuthSystem/AuthStatusView.h"

namespace Game
{
DESCRIBE_TYPE(AuthStatusView, Component, FIELD(_titleText), FIELD(_messageText), FIELD(_buttonText), FIELD(_closeButton),
              FIELD(_retryButton));

void AuthStatusView::OnEnabled()
{
    const Ref<AuthStatusWindow> window = GetSceneObject().Find<AuthStatusWindow>();
    window->Texts().Subscribe([this](const AuthStatusWindow::ShownTexts& texts) { Show(texts); }).AddTo(_subscriptions);
    _retryButton->Clicked()
        .Merge(_closeButton->Clicked())
        .Subscribe([window] { window->Press(); })
        .AddTo(_subscriptions);
}

void AuthStatusView::Show(const AuthStatusWindow::ShownTexts& texts)
{
    _titleText->SetPlainText(texts.Title);
    _messageText->SetPlainText(texts.Message);
    _buttonText->SetPlainText(texts.Button);
}
}
