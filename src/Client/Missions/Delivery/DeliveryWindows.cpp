/*
 * Turns a delivery into the data that its offer, failure and reward windows show. The functions
 * keep no state and open no window themselves. Texts are passed on as codes, and money as an
 * amount with its currency code.
 */
#include "Client/Missions/Delivery/DeliveryWindows.h"

#include "Client/Missions/Delivery/Cargo/CargoTemplate.h"
#include "Client/Missions/Delivery/DeliveryMission.h"
#include "Shared/Missions/DeliveryRewards.h"
#include "WebContent/Content.h"

namespace Game::DeliveryWindows
{
namespace
{
// Regular cargo gets no background colour of its own; every other modifier brings the colour from
// the cargo's template.
CargoDifficultyWidgetParams DifficultyOf(CargoDamageModifiers modifier, const CargoTemplate& cargo)
{
    const CargoFragileInfo info = cargo.GetInfoCargo(modifier);
    return {.Icon = info.IconStrength,
            .BackColor = modifier == CargoDamageModifiers::Regular ? std::nullopt : std::optional(info.Color),
            .FragilityCode = CargoTemplate::GetLocalizationKeyForCargoFragilityType(modifier)};
}

// Any reason other than the two named, including one added later, reads as a cancellation.
const char* PhraseOf(MissionFailureReasons reason)
{
    switch (reason)
    {
    case MissionFailureReasons::TimerExpired: return "quest_failscreen_reson_timer";
    case MissionFailureReasons::CargoDestroyed: return "quest_failscreen_reson_durability";
    default: return "quest_failscreen_reson_cancel";
    }
}
}

MissionName NameOf(const DeliveryMission& mission)
{
    return {DeliveryMission::TitleCode, CargoTemplate::GetLocalizationKeyForCargoType(mission.PackageType())};
}

MissionOffer OfferOf(const DeliveryMission& mission, const CargoTemplate& cargo, const Content& content)
{
    const DeliveryTerms& terms = mission.Terms();
    const std::string moneyCode(content.UiSettings->SoftMoneyCode);
    // The base reward is worked out from the terms alone, while `DeliveryRun::Reward` also takes
    // the cargo's health into account, so the payment can differ from the offer. The required time
    // loses its fraction: 90.7 is shown as 90.
    MissionOffer offer{.Type = MissionType::Delivery,
                       .Name = NameOf(mission),
                       .DescriptionCode = DeliveryMission::DescriptionCode,
                       .BaseReward =
                           RewardMoney{moneyCode, DeliveryRewards::GetOfferedReward(terms.Reward, terms.RewardRate)},
                       .Widgets = {DifficultyOf(terms.CargoDamageModifier(), cargo),
                                   DurationWidgetParams{Math::TruncateToInt(terms.RequiredTime)},
                                   EndPointsWidgetParams{static_cast<int>(terms.EndPointsData.size())},
                                   MechanismInfoViewParams{terms.MechanismId}},
                       .MapCenter = mission.GetCenterStartAndEndPoint().Center,
                       .Markers = {{SimpleMapMarkerKind::DeliveryStart, mission.Position()}}};
    // Without a possible bonus the widget is left out, rather than showing 0.
    if (const int bonus = DeliveryRewards::GetMostBonus(content, terms); bonus > 0)
        offer.Widgets.emplace_back(BonusRewardWidgetParams{{moneyCode, bonus}});
    // Ends are numbered from 1 in the order of the terms, behind the start's marker, which has no
    // number: two ends become 1 and 2.
    for (int number = 1; const MissionPointData& end : terms.EndPointsData)
        offer.Markers.push_back({SimpleMapMarkerKind::DeliveryEnd, end.Point, number++});
    return offer;
}

MissionFailureWindowParams FailureOf(const DeliveryMission& mission, MissionFailureReasons reason)
{
    return {.Mission = NameOf(mission), .FailureReasonCode = PhraseOf(reason)};
}

// The base line is there even at 0, and the time line only above 0. The side task's line depends
// on the flag instead of the amount, so a task that earned nothing can still be listed: a base of
// 100, no time bonus and the flag set give two lines, 100 and 0.
std::vector<MissionRewardLine> LinesOf(const DeliveryReward& reward, bool hasSideTaskLine, const std::string& moneyCode)
{
    std::vector<MissionRewardLine> lines{{"quest_reward", moneyCode, reward.Base}};
    if (reward.Time > 0)
        lines.push_back({"quest_reward_timebonus", moneyCode, reward.Time});
    if (hasSideTaskLine)
        lines.push_back({"quest_reward_mechanismbonus", moneyCode, reward.Mechanism});
    return lines;
}
}
