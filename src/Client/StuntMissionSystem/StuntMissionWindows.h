#pragma once

// Two windows that are only about stunt missions. The city's missions use those that all kinds share.

#include "Client/UI/Windows/AnalyticsWindow.h"

namespace Game
{
class BikeTypeWidget;
class DurationWidget;
class SimpleMap;
class StuntMissionWrapper;
class StuntTypeWidget;
class Timer;
class VideoAdBonusRewardView;

struct StuntMissionAcceptWindowParams
{
    std::shared_ptr<const StuntMissionWrapper> Mission;
    /// When it is accepted. May be none.
    std::function<void()> Callback;
};

/// Tells of one stunt mission and its zone.
class StuntMissionAcceptWindow final : public AnalyticsWindow<StuntMissionAcceptWindow, StuntMissionAcceptWindowParams>
{
    OBJECT_TYPE(StuntMissionAcceptWindow)

private:
    void Init() override;
    void OnCloseButtonClicked() override;
    std::string AnalyticsParameterPopUpID() const override { return "quest_stunt_start"; }
    std::string AnalyticsParameterShowReason() const override { return "stage"; }
    Observable<> Accepted() const override { return _acceptButton->Clicked(); }
    Observable<> Rejected() const override { return _rejected; }

    Ref<SimpleMap> _mapView;
    Ref<Button> _acceptButton;
    Ref<Timer> _lifeTimeTimer;
    Ref<DurationWidget> _taskTimeTimer;
    Ref<BikeTypeWidget> _bikeType;
    Ref<StuntTypeWidget> _stuntCategory;
    Ref<Label> _baseReward;

    ReactiveCommand<> _rejected;
};

/// Likes.
struct StuntMissionSuccessWindowParams
{
    int BaseReward = 0;
    int CurrentReward = 0;
};

/// Shows what a stunt mission has earned, and what an advert would make of it. It plays none and pays nothing.
class StuntMissionSuccessWindow final : public TypedWindow<StuntMissionSuccessWindow, StuntMissionSuccessWindowParams>
{
    OBJECT_TYPE(StuntMissionSuccessWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }

private:
    void Init() override;
    void ShowRewards(float multiplier) const;

    Ref<Label> _baseReward;
    Ref<Label> _currentReward;
    Ref<VideoAdBonusRewardView> _videoAdBonusReward;
    Ref<TweenAnimation> _advertBonusAddedTween;
    /// Seen only while an advert is ready.
    std::vector<Ref<SceneObject>> _advertDependentObjects;
};
}
