/*
 * Answers questions about one daily task by joining its progress with the game data and the
 * player's money. Content, settings and price are looked up afresh on each call; `UserDailyTasks`,
 * a friend, can change the progress directly.
 */
#include "Shared/User/Parts/DailyTask.h"

#include "Engine/Base/Math.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
DailyTask::DailyTask(const Game::Content& content, const IUserMoney& money, int contentId, int targetCount)
    : _content(content), _money(money), _progress{.contentId = contentId, .targetCount = targetCount}
{
}

// With 5 confirmed by the server and 2 reported since, this gives 7.
int DailyTask::PredictCurrentCount() const
{
    return Math::TruncateToInt(static_cast<double>(_progress.currentCount + _reportedCount));
}

const WebContent::DailyTasks* DailyTask::Content() const
{
    return _content.DailyTasks.Find(ContentId());
}

const WebContent::DailySettings::SettingsStruct* DailyTask::Settings() const
{
    return PlayerRules::DailyTaskSettings(_content, ContentId());
}

bool DailyTask::IsOfType(TaskType type) const
{
    const WebContent::DailyTasks* content = Content();
    // A task missing from the game data is of no type.
    return content && content->VariantType == EnumText(type);
}

RewardMoney DailyTask::SkipPrice() const
{
    return PlayerRules::SkipPrice(_content, _progress);
}

bool DailyTask::CanSkip() const
{
    return PlayerRules::IsSkippable(_content, _progress) && _money.CanSpend({SkipPrice()});
}
}
