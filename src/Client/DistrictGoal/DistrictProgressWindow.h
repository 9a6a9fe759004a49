#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class DistrictGoalScroller;
class DistrictRewardsScroller;
class MoneyViews;
struct DistrictReward;
namespace WebContent
{
struct Districts;
}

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
    Ref<DistrictRewardsScroller> _districtRewardsScroller;
    Ref<DistrictGoalScroller> _districtGoalScroller;

    /// In the list; -1 before it is filled.
    int _nextReward = -1;
    DisposableGroup _lists;
    DisposableSlot _claim;
};
}
