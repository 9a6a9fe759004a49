/*
 * Declares the pursuit window and the plain record that it is filled from. The base class asks it
 * for the analytics names and for the two outcomes, and a caller hears of acceptance through
 * OnAccepted, which is limited to the current showing.
 */
#pragma once

#include "Client/UI/Windows/AnalyticsWindow.h"

namespace Game
{
class SimpleMap;

struct FollowMissionInfoWindowParams
{
    /// Where it starts.
    Vector3 Position;
    // Soft money.
    int BaseReward = 0;
    // Put as a number into a phrase, whereas the base reward stands alone as an amount.
    int BonusReward = 0;
    double DurationSeconds = 0;
    // Switches _carefulTarget on.
    bool IsCarefulTarget = false;
};

/// Tells of one pursuit that may be far away. It starts nothing.
class FollowMissionInfoWindow final : public AnalyticsWindow<FollowMissionInfoWindow, FollowMissionInfoWindowParams>
{
    OBJECT_TYPE(FollowMissionInfoWindow)

    Observable<> OnAccepted() const { return ForThisShowing(Accepted()); }

private:
    void Init() override;
    void OnCloseButtonClicked() override;
    std::string AnalyticsParameterPopUpID() const override { return "quest_pursuit_start"; }
    std::string AnalyticsParameterShowReason() const override { return "stage"; }
    Observable<> Accepted() const override { return _acceptButton->Clicked(); }
    Observable<> Rejected() const override { return _rejected; }

    Ref<SimpleMap> _mapView;
    Ref<Button> _acceptButton;
    Ref<Label> _durationLabel;
    Ref<Label> _baseRewardLabel;
    Ref<Label> _bonusRewardLabel;
    Ref<SceneObject> _carefulTarget;

    // There is no reject button whose click could serve, so OnCloseButtonClicked raises this.
    ReactiveCommand<> _rejected;
};
}
