#pragma once

#include "Client/AuthSystem/AuthServerController.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class MoneyView;

/// One of the two accounts between which the player chooses.
struct ConflictSide
{
    RECORD(ConflictSide)

    Ref<Label> Name;
    Ref<MoneyView> Money;
    Ref<Engine::Button> Button;
    Ref<TweenAnimation> Selected;
    Ref<TweenAnimation> NotSelected;
};

struct UserProfileConflictWindowParams
{
    /// This device's account, and the one that has the link.
    CheckResponse::UserData Local;
    CheckResponse::UserData Remote;
};

/// Asks which of two game accounts the player goes on with.
class UserProfileConflictWindow final : public TypedWindow<UserProfileConflictWindow, UserProfileConflictWindowParams>
{
    OBJECT_TYPE(UserProfileConflictWindow)

    /// Whether it is the local one, once the player has chosen and confirmed that again; none if either was cancelled.
    static Task<std::optional<bool>> AskWhetherToKeepLocal(Params accounts);

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;
    void InitSide(const ConflictSide& side, const CheckResponse::UserData& account, bool isLocal);
    void Select(bool isLocal);

    ConflictSide _local;
    ConflictSide _remote;
    Ref<Button> _nopeButton;
    Ref<Button> _yeapButton;

    bool _isLocal = true;
    std::optional<bool> _answer;
};
}
