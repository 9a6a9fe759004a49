#pragma once

#include "Client/DailyTask/DailyTaskScroller.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class DailyProgressItem;
class DailyProgressView;
class DataRelatedTimer;
class MoneyViews;

/// The tasks of the day, the rewards that their points earn, and the time until the next ones.
class DailyTaskWindow final : public TypedWindow<DailyTaskWindow>
{
    OBJECT_TYPE(DailyTaskWindow)

    /// What its adverts are asked for by.
    static constexpr const char* AdvertSource = "DailyTaskWindow";

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override;
    void Refresh();
    void KeepPlaces(std::vector<std::shared_ptr<DailyTask>>& tasks);
    void ShowState();
    void OnTaskClicked(const DailyTaskClick& click);
    void OnProgressClicked(size_t index);
    Task<> TakeReward(const DailyProgressItem* tier);

    Ref<MoneyViews> _moneyViews;
    Ref<Label> _dailyPointsText;
    Ref<Label> _stateText;
    Ref<DataRelatedTimer> _timer;
    /// In the order of the tiers.
    std::vector<Ref<DailyProgressView>> _dailyProgressViews;
    DailyTaskScroller _dailyTaskScroller;

    /// The tasks that were listed last.
    std::vector<int> _places;
    DisposableGroup _refreshDisposable;
    DisposableSlot _claim;
};
}
