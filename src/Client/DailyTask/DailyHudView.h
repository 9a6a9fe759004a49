#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Engine/Tasks/Task.h"

namespace Engine
{
class Label;
}

namespace Game
{
class DailyButtonView;
class TweenAnimation;

struct DailyHudViewParams
{
    /// While another notice of the same region plays, this one waits.
    Observable<bool> IsRegionBusy;
};

/// The daily tasks on the riding display: the button, and beside it a line that names what was just finished. The line
/// also warns when a reward would soon be lost.
class DailyHudView final : public ClientInitializableComponent<DailyHudViewParams>
{
    GAME_COMPONENT(DailyHudView, DailyHudViewParams)

    // Seconds.
    static constexpr float SecondsBeforeCriticalNotification = 300;
    static constexpr float NotificationShowTime = 3;
    static constexpr const char* CriticalTaskTitle = "dailyquest_take_reward_immediately";

private:
    void Init() override;
    void ShowCompletedTasks();
    Task<> PlayNotices();
    void ShowTitle(std::string_view phrase);

    void WatchUntakenRewards();
    void RaiseCriticalNotice();
    void DropCriticalNotice();

    Ref<TweenAnimation> _showLine;
    Ref<TweenAnimation> _hideLine;
    /// Shows the button, while the line is there.
    Ref<TweenAnimation> _showButton;
    Ref<TweenAnimation> _hideButton;
    Ref<Label> _taskTitle;
    Ref<DailyButtonView> _dailyButtonView;

    /// Finished tasks whose notice waits for its turn, and until the region is free and the tutorial done.
    std::vector<int> _completedTaskIds;
    bool _isFree = false;
    /// The warning is up, and no other notice may take its place.
    bool _blockNotifications = false;
    DisposableSlot _notice;
    DisposableSlot _title;
    DisposableSlot _criticalTimer;
};
}
