#pragma once

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
/// The looks of the `AuthStatusWindow` on its object; "templates/ui/AuthStatusWindow" has both. While it is up, the
/// back key stands for its close button and reaches no window below.
class AuthStatusView final : public Component
{
    OBJECT_TYPE(AuthStatusView)

private:
    void OnEnabled() override;
    void OnDisabled() override { _subscriptions.Clear(); }
    void Show(const AuthStatusWindow::ShownTexts& texts);

    Ref<Label> _titleText;
    Ref<Label> _messageText;
    Ref<Label> _buttonText;
    Ref<Button> _closeButton;
    Ref<Button> _retryButton;
    Ref<Button> _giveUpButton;
    Ref<Label> _giveUpText;
    Ref<TweenAnimation> _showAnimation;
    DisposableGroup _subscriptions;
};
}
