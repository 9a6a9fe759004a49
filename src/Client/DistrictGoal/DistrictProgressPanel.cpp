#include "Client/DistrictGoal/DistrictProgressPanel.h"

#include "Client/DistrictGoal/DistrictProgressWindow.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/User.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
DESCRIBE_TYPE(DistrictProgressPanel, Component, FIELD(_titleDistrictLabel), FIELD(_countPercentLabel), FIELD(_button),
              FIELD(_canCollectRewardState), FIELD(_notCanCollectRewardState), FIELD(_visibleTween),
              FIELD(_notVisibleTween));

void DistrictProgressPanel::Init()
{
    const WebContent::Districts* district = InputParams().District;
    Client().LocalizationSystem->Localize(_titleDistrictLabel, district->TitlePhrase).AddTo(Disposables());
    _button->Clicked()
        .Subscribe(
            [this, district] { Client().WindowManager->Show<DistrictProgressWindow>({district}).AddTo(Disposables()); })
        .AddTo(Disposables());
    Client().User->DistrictGoals().Updated().StartWith().Subscribe([this] { Refresh(); }).AddTo(Disposables());
}

void DistrictProgressPanel::Refresh() const
{
    const int district = InputParams().District->Id;
    const UserDistrictGoals& goals = Client().User->DistrictGoals();
    _countPercentLabel->SetText(Format("{0}%", goals.GetPercentCompletedGoalsInDistrict(district)));
    RestartEither(goals.CanTakeRewardInDistrict(district), _canCollectRewardState, _notCanCollectRewardState);
}

void DistrictProgressPanel::ToggleVisibility(bool isVisible) const
{
    RestartEither(isVisible, _visibleTween, _notVisibleTween);
}
}
