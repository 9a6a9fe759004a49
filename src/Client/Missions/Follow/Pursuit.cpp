/*
 * Runs a pursuit from frame to frame, and turns missions, settings and failure reasons into what
 * the offer and result windows need. In Run, the player's position goes into the mission's rules,
 * their results go to the display, and the stream ends once they declare the pursuit over. The
 * other functions keep no state and build their results from their arguments.
 */
#include "Client/Missions/Follow/Pursuit.h"

#include "Client/Missions/Follow/CurrentFollowMissionUi.h"
#include "Client/Missions/Offer/MissionOffer.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/MissionRewardLine.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "WebContent/Records/CampaignRecords.h"

namespace Game::Pursuit
{
namespace
{
void Show(const PursuitRules& rules, const CurrentFollowMissionUi& ui)
{
    ui.SetState(rules.CurrentState());
    ui.SetDetectionPercent(rules.DetectionShare());
    ui.SetLooseTargetPercent(rules.LooseTargetShare());
    ui.Info().SetBonus(rules.BonusAmount());
}

const char* GetFailureReasonCode(FollowMissionFailureReason reason)
{
    switch (reason)
    {
    case FollowMissionFailureReason::DetectedByFollowTarget: return "quest_failscreen_reson_toclose";
    case FollowMissionFailureReason::FollowTargetLost: return "quest_failscreen_reson_tofar";
    // Any reason but the two above reads as a cancellation.
    default: return "quest_failscreen_reson_cancel";
    }
}
}

Observable<> Run(std::shared_ptr<ActiveFollowMission> mission, Ref<IServerPlayer> player,
                 Ref<CurrentFollowMissionUi> ui)
{
    // The order matters: the rules are updated first, so that the display and the verdict belong
    // to the same frame, the last one included.
    const auto isOverAfterThisFrame = [mission, player, ui] {
        mission->Update(player->WorldPosition());
        Show(mission->Rules(), *ui);
        return mission->Rules().IsOver();
    };
    // Deferred, so that the display is initialised on subscribing and not when Run is called.
    return Streams::Defer([mission, ui, isOverAfterThisFrame] {
        // The slot holds the display's use. It is shared because the callback in Finally must
        // still reach it after this function has returned, to end that use with the stream.
        const auto shown = std::make_shared<DisposableSlot>();
        *shown = ui->Init({});
        ui->Info().SetTimeResolver([mission] { return mission->ActiveTimeLeft(); });
        return Streams::EveryFrame().First(isOverAfterThisFrame).Finally([shown] { shown->Clear(); });
    });
}

int CampaignBonusLimit(const WebContent::FollowMissonsSettings& settings, int seconds)
{
    if (settings.BonusTimer.Count == 0)
        return 0;
    // The division comes first and drops the rest: 60 s, a minimum of 10000 ms, a period of 4000
    // ms and 20 soft give 12 periods and 240, where FollowMission's constructor arrives at 250.
    return (seconds * 1000 - settings.MinBonusTimeMs.Count) / settings.BonusTimer.Count * settings.BonusSoft;
}

MissionOffer OfferOf(const FollowMission& mission, int bonusLimit, const std::string& moneyCode)
{
    MissionOffer offer{.Type = MissionType::Follow,
                       .Name = {FollowMission::TitleCode},
                       .DescriptionCode = FollowMission::DescriptionCode,
                       .BaseReward = RewardMoney{moneyCode, mission.Reward()},
                       .MapCenter = mission.Position(),
                       .Markers = {{SimpleMapMarkerKind::Follow, mission.Position()}}};
    if (mission.Data().IsCarefulTarget)
        offer.Widgets.emplace_back(CarefulTargetWidgetParams{});
    // Part of a second is cut off, so 90.7 becomes 90.
    offer.Widgets.emplace_back(DurationWidgetParams{Math::TruncateToInt(mission.Duration())});
    // The limit is the caller's and not mission.BonusReward(), which can be higher than
    // CampaignBonusLimit as it counts part of a period.
    offer.Widgets.emplace_back(BonusRewardWidgetParams{{moneyCode, bonusLimit}});
    return offer;
}

std::vector<MissionRewardLine> LinesOf(const ActiveFollowMission& mission, const std::string& moneyCode)
{
    // The bonus is what the rules hold at the time of the call, not the limit in the offer. Its
    // line is there even at 0.
    return {{"quest_reward", moneyCode, mission.Reward()},
            {"quest_pursuit_idealbonus", moneyCode, mission.Rules().BonusAmount()}};
}

MissionFailureWindowParams FailureOf(FollowMissionFailureReason reason)
{
    return {.Mission = {FollowMission::TitleCode}, .FailureReasonCode = GetFailureReasonCode(reason)};
}
}
