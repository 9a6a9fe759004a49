/*
 * Works out the figures of a pursuit, first as an offer and then as a ride. An offer's figures are
 * fixed when it is made. A ride takes the same data, starts its rules at the current time, and
 * derives elapsed time, time left and progress from that one start.
 */
#include "Client/Missions/Follow/FollowMission.h"

#include "Engine/Base/Math.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/Streams.h"
#include "WebContent/Records/CampaignRecords.h"

namespace Game
{
FollowMission::FollowMission(const WebContent::FollowMissonsSettings& settings, FollowMissionGeneratedData data)
    : _data(std::move(data))
{
    if (settings.BonusTimer.Count == 0)
        return;
    // Part of a period counts here: 60 s, a minimum of 10000 ms, a period of 4000 ms and 20 soft
    // give 50000 / 4000 * 20 = 250. A duration below the minimum earns 0, not less.
    const double earningMs = std::max(0.0, std::round(Duration() * 1000) - settings.MinBonusTimeMs.Count);
    _bonusReward = Math::TruncateToInt(earningMs / settings.BonusTimer.Count * settings.BonusSoft);
}

Observable<> FollowMission::Expired() const
{
    return Streams::Never();
}

std::string FollowMission::AnalyticsMode() const
{
    return Text::ToLower(AnalyticsStageMode());
}

int FollowMission::AnalyticsBaseTime() const
{
    return Math::TruncateToInt(Duration());
}

ActiveFollowMission::ActiveFollowMission(const WebContent::FollowMissonsSettings& settings,
                                         const FollowMissionGeneratedData& data, Ref<IFollowTarget> target)
    : FollowMission(settings, data), _rules(settings, data, Time::Now()), _target(target)
{
}

void ActiveFollowMission::Update(Vector3 playerPosition)
{
    _rules.Update(Time::Now(), Distance(playerPosition, GpsArrowTargetPosition()));
}

double ActiveFollowMission::ActiveDuration() const
{
    return Time::Now() - _rules.StartTime();
}

int ActiveFollowMission::Progress() const
{
    // At 15 s of 60 this is 25. The check holds it at 100 once the time is up.
    return ActiveTimeLeft() > 0 ? Math::TruncateToInt(ActiveDuration() / Duration() * 100) : 100;
}

int ActiveFollowMission::AnalyticsActiveTime() const
{
    return Math::TruncateToInt(ActiveDuration());
}

void ActiveFollowMission::Dispose()
{
    // This must be read before _target is emptied, as the position comes from the target until
    // then.
    _lastTargetPosition = GpsArrowTargetPosition();
    if (const Ref<IFollowTarget> target = std::exchange(_target, nullptr))
        target->Dispose();
}
}
