#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class AuthSystem;
class LocalizedText;
class MoneyViews;
class UserProfileLinkView;

/// Nickname, rider and linked accounts. The rider that was chosen is sent when the window closes.
class UserProfileWindow final : public TypedWindow<UserProfileWindow, Ref<AuthSystem>>
{
    OBJECT_TYPE(UserProfileWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

    /// Shows a notice instead while the player still has to wait before a new name.
    void OpenChangeNickNameWindow();

private:
    void Init() override;
    void ShowUseOfLinks() const;
    void ShowGender(bool isMale);

    Ref<MoneyViews> _moneyViews;
    Ref<UserProfileLinkView> _platformLinkView;
    Ref<UserProfileLinkView> _facebookLinkView;
    Ref<LocalizedText> _linksText;
    Ref<Button> _changeNicknameButton;
    Ref<Label> _nickNameLabel;
    Ref<Button> _genderButton;
    Ref<Label> _genderLabel;
    Ref<TweenAnimation> _maleState;
    Ref<TweenAnimation> _femaleState;

    bool _isMale = true;
    Disposable _genderText;
};
}
