/*
 * Follows the player's progress on each speed check, a ladder of thresholds from the game data.
 * `Apply` matches server entries to `SpeedCheck` objects by code, and `Update` turns the index
 * reached into the index needed next. The queries then combine that index with the content to give
 * the speed to beat and the reward. A check without a server entry is treated as standing at index
 * 0, so all queries work before any data arrives.
 */
#include "Shared/User/Parts/UserSpeedChecks.h"

#include "Shared/User/Calls/Stunts.h"
#include "Shared/User/Diff.h"
#include "Shared/User/ListPolicies.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// The first threshold stands in for an index that the ladder lacks; null if there is no ladder.
const WebContent::SpeedCheckThresholds* FindThreshold(const Content& content, std::string_view checkCode, int index)
{
    const WebContent::SpeedChecks* check = content.SpeedChecks.Find(checkCode);
    if (!check || check->Thresholds.empty())
        return nullptr;
    // `index` is matched against `Order`, not against the position in the list, so the thresholds
    // may be stored in any order.
    for (const WebContent::SpeedCheckThresholds& threshold : check->Thresholds)
        if (threshold.Order == index)
            return &threshold;
    return check->OrderedThresholds().front();
}
}

UserSpeedChecks::UserSpeedChecks(const UserServices& services) : UserPart(services, &Diff::speedChecks) {}

void UserSpeedChecks::Apply(const SpeedChecksDiff& section)
{
    // Checks that the section doesn't mention are kept, so it may carry just the changed ones.
    const bool hasChanged = Synchronise(
        _availableSpeedChecks, section.availableSpeedChecks, WhenAbsent::Keep,
        [](const auto& check, const auto& entry) { return check->_code == entry.code; },
        [](const auto& entry) { return std::make_shared<SpeedCheck>(entry.code); },
        [this](const auto& check, const auto& entry) { Update(check, entry); });
    if (hasChanged)
        _updated.Execute();
}

void UserSpeedChecks::Update(const std::shared_ptr<SpeedCheck>& check, const SpeedChecksDiff::SpeedCheck& entry)
{
    // With three thresholds the last index is 2. An entry at 1 isn't complete and needs 2 next; an
    // entry at 2 is complete. An entry at -1 needs 0.
    const bool isCompleted = entry.thresholdIndex >= GetTotalProgress(entry.code) - 1;
    // A completed check stays at its last index. One step further would find no threshold, and
    // `FindThreshold` would fall back to the first one.
    const int requiredIndex = isCompleted ? entry.thresholdIndex : entry.thresholdIndex + 1;
    check->_isCompleted.SetValue(isCompleted);
    check->_requiredThresholdIndex.SetValue(requiredIndex);
    check->_speed.SetValue(entry.speed);
    check->_currentThresholdRequiredSpeed.SetValue(ThresholdSpeed(entry.code, requiredIndex));

    // Raised after all four properties are set, so that listeners read the new state.
    _updateMissionCode.Execute(entry.code);
    // Raised by every update that finds the check complete, not just by the one that completes it.
    if (isCompleted)
        _completed.Execute(check);
}

RpcCall UserSpeedChecks::TakeSpeedCheck(const std::string& speedCheckCode, int speedCheckSpeed,
                                        const RpcAnalyticsData& analyticsData)
{
    return CallIf(CanTakeSpeedCheck(speedCheckCode, speedCheckSpeed), Calls::SpeedCheckTake,
                  {speedCheckCode, speedCheckSpeed}, analyticsData);
}

bool UserSpeedChecks::CanTakeSpeedCheck(std::string_view speedCheckCode, int speedBike) const
{
    const std::shared_ptr<SpeedCheck> check = GetSpeedCheck(speedCheckCode);
    const bool isCompleted = check && check->IsCompleted().Value();
    // The speed must be above the threshold: at a required 120, 120 is refused and 121 passes. A
    // check with no entry yet counts as not completed.
    return !isCompleted && speedBike > GetSpeedCheckRequiredSpeed(speedCheckCode);
}

std::shared_ptr<UserSpeedChecks::SpeedCheck> UserSpeedChecks::GetSpeedCheck(std::string_view speedCheckCode) const
{
    // Null until the server has sent an entry for this code, even if the game data has the check;
    // callers must test for it.
    const auto found = std::ranges::find(_availableSpeedChecks, speedCheckCode, &SpeedCheck::Code);
    return found == _availableSpeedChecks.end() ? nullptr : *found;
}

int UserSpeedChecks::GetSpeedCheckRequiredSpeed(std::string_view speedCheckCode) const
{
    return ThresholdSpeed(speedCheckCode, GetCurrentProgress(speedCheckCode));
}

int UserSpeedChecks::GetSpeedCheckBestSpeed(std::string_view speedCheckCode) const
{
    const std::shared_ptr<SpeedCheck> check = GetSpeedCheck(speedCheckCode);
    // The first threshold is the lower bound: with a record of 90 and a first threshold of 100,
    // this gives 100.
    return std::max(check ? check->Speed().Value() : 0, ThresholdSpeed(speedCheckCode, 0));
}

RewardMoney UserSpeedChecks::GetSpeedCheckReward(std::string_view speedCheckCode) const
{
    const auto* threshold = FindThreshold(_content, speedCheckCode, GetCurrentProgress(speedCheckCode));
    const bool hasCurrency = threshold && _content.Money.Contains(threshold->MoneyCode);
    // If the threshold names a currency that the game data lacks, its amount is paid in soft money
    // instead. Without a ladder the amount is 0.
    return {hasCurrency ? threshold->MoneyCode : _content.UiSettings->SoftMoneyCode,
            threshold ? threshold->MoneyAmount : 0};
}

int UserSpeedChecks::GetTotalProgress(std::string_view speedCheckCode) const
{
    const WebContent::SpeedChecks* check = _content.SpeedChecks.Find(speedCheckCode);
    // `Update` takes this count minus one as the last index, which relies on `Order` running from
    // 0 without gaps.
    return check ? static_cast<int>(check->Thresholds.size()) : 0;
}

int UserSpeedChecks::GetCurrentProgress(std::string_view speedCheckCode) const
{
    const std::shared_ptr<SpeedCheck> check = GetSpeedCheck(speedCheckCode);
    // This is the index to reach next, not the one already reached; only for a completed check are
    // they the same.
    return check ? check->RequiredThresholdIndex().Value() : 0;
}

int UserSpeedChecks::ThresholdSpeed(std::string_view speedCheckCode, int index) const
{
    const WebContent::SpeedCheckThresholds* threshold = FindThreshold(_content, speedCheckCode, index);
    // 0 only stands for a missing ladder here; an index outside an existing ladder gives the first
    // threshold's speed.
    return threshold ? threshold->Speed : 0;
}
}
