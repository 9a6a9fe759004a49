#pragma once

#include "Client/Missions/Windows/MissionName.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
struct MissionFailureWindowParams
{
    MissionName Mission;
    /// A phrase key, such as "quest_failscreen_reson_timer".
    std::string FailureReasonCode;
    bool IsCampaign = false;
    /// What fills the places of the reason.
    PhraseValues ReasonValues;
    /// Whether a mission of the city can be ridden again from here.
    bool CanRepeat = false;
};

/// Tells why a mission was lost. That of a campaign is left only by "repeat" or "garage".
class MissionFailureWindow final : public TypedWindow<MissionFailureWindow, MissionFailureWindowParams>
{
    OBJECT_TYPE(MissionFailureWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }
    bool IsModal() const override { return false; }
    bool IsFullScreen() const override { return false; }

    // Each fires when the window has begun to close.
    Observable<> OnRepeatButtonClicked() const { return ForThisShowing<Unit>(_onRepeatButtonClicked); }
    Observable<> OnGarageButtonClicked() const { return ForThisShowing<Unit>(_onGarageButtonClicked); }

    TutorialTarget RepeatButtonTutorialTarget() const { return _repeatButton; }

private:
    void Init() override;
    void OnCloseButtonClicked() override;
    void CloseBy(const Ref<Button>& button, ReactiveCommand<>& choice);

    Ref<Label> _missionTypeText;
    Ref<Label> _missionDescriptionText;
    Ref<Label> _failureReasonText;
    Ref<Button> _repeatButton;
    Ref<Button> _garageButton;
    Ref<Button> _okButton;
    /// The "OK" beside "repeat".
    Ref<Button> _leaveButton;
    Ref<TweenAnimation> _commonState;
    Ref<TweenAnimation> _repeatState;
    Ref<TweenAnimation> _campaignState;

    ReactiveCommand<> _onRepeatButtonClicked;
    ReactiveCommand<> _onGarageButtonClicked;
};
}
