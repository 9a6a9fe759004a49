#pragma once

#include "Client/DistrictGoal/DistrictGoalListItem.h"
#include "Client/DistrictGoal/DistrictRewardsScroller.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class MoneyViews;

struct DistrictProgressWindowParams
{
    const WebContent::Districts* District = nullptr;
};

/// The goals of one district, and the rewards that they lead to.
class DistrictProgressWindow final : public TypedWindow<DistrictProgressWindow, DistrictProgressWindowParams>
{
    OBJECT_TYPE(DistrictProgressWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }

private:
    void Init() override;
    void Refresh();
    void Take(const DistrictReward& reward);

    Ref<Label> _titleDistrictLabel;
    Ref<Label> _countPercentLabel;
    Ref<MoneyViews> _moneyViews;
    DistrictRewardsScroller _districtRewardsScroller;
    DistrictGoalScroller _districtGoalScroller;

    /// Its place in the list; -1 before that is filled.
    int _nextReward = -1;
    DisposableSlot _claim;
};
}
