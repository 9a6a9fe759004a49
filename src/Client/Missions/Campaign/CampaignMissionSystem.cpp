/*
 * Leads a campaign mission from its offer through the ride to the windows after it. StartMission
 * clears away the previous ride and its windows, then lets the subclass begin the new one through
 * Ride. Every reported end passes through Finish, which lets one caller through; Lose then shows
 * the reason, while Win claims the reward and shows it. _current outlives the ride, because the
 * windows and the player's choice still refer to it.
 */
#include "Client/Missions/Campaign/CampaignMissionSystem.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/ShowMissionRewards.h"
#include "MetaNetwork/KeptCalls.h"
#include "Shared/User/Calls/Missions.h"
#include "Shared/User/Parts/UserCampaign.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
constexpr const char* FirstTimeBonusCode = "quest_rewardscreen_campaignbonus";

// The key under which a claim is found again. Win follows the claim by it and BonusOf looks it up,
// so both must build it here.
std::string ThingOf(const CampaignMissionData& mission)
{
    return KeptCalls::ThingOf(Calls::CampaignMissionComplete, {.mission_code = mission.Id});
}

/// Whether it is the last mission of the last campaign.
bool EndsTheStory(const WebContent::CampaignMissions& mission, const Content& content)
{
    const auto place = [&content](const WebContent::CampaignMissions& one) {
        // Pairs compare the campaign's number first and the order second, so (2, 1) comes after
        // (1, 9).
        return std::pair(content.CampaignMissionChains.At(one.Chain).Num, one.Order);
    };
    return std::ranges::none_of(content.CampaignMissions,
                                [&](const auto& other) { return place(other) > place(mission); });
}
}

int StageNumberOf(const CampaignMissionData& mission)
{
    return mission.Terms->Order;
}

std::string LevelNameOf(const CampaignMissionData& mission)
{
    return mission.Terms->Title;
}

CampaignMissionSystem::CampaignMissionSystem(const CampaignWorld& world) : _world(world)
{
    // Finish is used rather than Lose, so the result is reported but no window opens in a world
    // that is ending. Without a ride it does nothing.
    world.Leaving.Subscribe([this] { Finish("lose_leave"); }).AddTo(_disposables);
}

void CampaignMissionSystem::Dispose()
{
    _disposables.Clear();
    _aftermath.Clear();
    _ride.Clear();
}

Observable<MissionChange> CampaignMissionSystem::Changed() const
{
    // The mission is read when the change fires, so the change that ends a ride carries an empty
    // id.
    return ActiveMissionChanged().Map([this] { return MissionChange{Type(), Mission() ? Mission()->ID() : ""}; });
}

Observable<MissionType> CampaignMissionSystem::ChangedCountMissions() const
{
    return _activeMission.When(nullptr).Map([this] { return Type(); });
}

MissionOffer CampaignMissionSystem::OfferOf(const CampaignMission& mission) const
{
    MissionOffer offer = OfferOfTheCity(mission);
    // What follows overwrites or extends the subclass's offer, so a value that OfferOfTheCity sets
    // for these fields does not last.
    offer.Type = Type();
    offer.Name = {mission->Terms->Title};
    offer.DescriptionCode = mission->Terms->DescriptionPhrase;
    offer.LifeSeconds = std::nullopt;
    offer.MapCenter = mission->Place->MissionAreaCenter();
    const std::vector<RewardMoney> bonus = BonusOf(*mission);
    if (!bonus.empty())
        offer.BonusReward = bonus.front();
    // The first bonus has a field of its own and the others become widgets: three bonuses give one
    // field and two widgets. With none, the loop does not run.
    for (size_t other = 1; other < bonus.size(); ++other)
        offer.Widgets.emplace_back(BonusRewardSimpleWidgetParams{bonus[other], FirstTimeBonusCode});
    const std::vector<SimpleMapMarker> area = mission->Place->AreaAsMarkers();
    offer.Markers.insert(offer.Markers.begin(), area.begin(), area.end());
    return offer;
}

/// A mission may have been won since its record was made, and the claim of that win may still be on its way.
std::vector<RewardMoney> CampaignMissionSystem::BonusOf(const CampaignMissionData& mission) const
{
    const bool isWon = _world.Server->IsMissionCompleted(mission.Terms->Chain, mission.Id) ||
                       RewardClaim::IsUnderWay(ThingOf(mission));
    return isWon ? std::vector<RewardMoney>() : mission.BonusRewards;
}

// The ride

void CampaignMissionSystem::StartMission(CampaignMission mission)
{
    // The old ride must end before _current changes, so that listeners to its end still find its
    // data there.
    DropCurrentMission();
    // The handlers of the old windows read _current, so they must be gone before it names another
    // mission.
    _aftermath.Clear();
    _current = std::move(mission);
    const std::shared_ptr<IMission> ride = Ride(_current);
    // Set once Ride has returned, so listeners find a ride that is fully set up. MissionStarted
    // follows, when IsMissionActive() is already true.
    _activeMission.SetValue(ride);
    _missionStarted.Execute(ride);
}

/// False if none is being ridden, or its end is already being told.
bool CampaignMissionSystem::Finish(std::string_view result)
{
    // The flag is touched only if a mission is active, so a call without one cannot leave it set.
    // A listener that tries to end the ride again during the report gets false.
    if (!IsMissionActive() || std::exchange(_isFinishing, true))
        return false;
    // This copy keeps the mission alive after _activeMission is emptied.
    const std::shared_ptr<IMission> mission = Mission();
    // Reported before anything is torn down, so listeners can still read the mission and its
    // state.
    _missionFinished.Execute({mission, std::string(result)});
    _ride.Clear();
    mission->Dispose();
    _activeMission.SetValue(nullptr);
    _isFinishing = false;
    return true;
}

bool CampaignMissionSystem::DropCurrentMission()
{
    return Finish(DroppedResult());
}

void CampaignMissionSystem::RejectCurrentMission()
{
    // Going through Lose opens the failure window, which DropCurrentMission does not.
    Lose(CanceledResult(), "quest_failscreen_reson_cancel");
}

void CampaignMissionSystem::Lose(std::string_view result, std::string reasonCode)
{
    // If the ride had already ended, no second window appears.
    if (Finish(result))
        ShowFailure(std::move(reasonCode));
}

void CampaignMissionSystem::ShowFailure(std::string reasonCode, PhraseValues reasonValues)
{
    const auto window = _world.Windows->Show<MissionFailureWindow>({.Mission = {_current->Terms->Title},
                                                                    .FailureReasonCode = std::move(reasonCode),
                                                                    .IsCampaign = true,
                                                                    .ReasonValues = std::move(reasonValues)});
    // Here the click itself sends the choice, whereas ShowRewards waits for its window to close.
    window->OnRepeatButtonClicked().Subscribe([this] { Choose(CampaignChoice::Repeat); }).AddTo(_aftermath);
    window->OnGarageButtonClicked().Subscribe([this] { Choose(CampaignChoice::Garage); }).AddTo(_aftermath);
    window.AddTo(_aftermath);
}

void CampaignMissionSystem::Win(std::string_view result, std::vector<MissionRewardLine> lines,
                                const std::vector<int>& amounts)
{
    // This guard also protects the claim: a second end of the same ride sends nothing to the
    // server.
    if (!Finish(result))
        return;
    // Holds the ride's own sums, all in the currency of the base reward. The first-time bonuses
    // below go into the displayed lines, not into this list.
    std::vector<CampaignMoney> earned;
    for (const int amount : amounts)
        earned.push_back({amount, _current->BaseReward.Code});
    // Must come before the claim. Once the mission is completed or its claim is under way, BonusOf
    // returns nothing and the bonus lines would be missing.
    for (const RewardMoney& bonus : BonusOf(*_current))
        lines.push_back({FirstTimeBonusCode, bonus.Code, bonus.Amount});
    const RpcCall claim = _world.Server->CompleteMission(_current->Id, earned, false);
    ShowRewards(std::move(lines), RewardClaim::Follow(claim, ThingOf(*_current)));
}

void CampaignMissionSystem::ShowRewards(std::vector<MissionRewardLine> lines, std::shared_ptr<RewardClaim> claim)
{
    // Shared by the handlers below: a button only notes the choice, and the closing of the window
    // acts on it. If the window closes without a button, it stays empty and nothing is sent.
    const auto choice = std::make_shared<std::optional<CampaignChoice>>();
    const auto window =
        ShowMissionRewards(_world.Windows, _world.MoneyViews,
                           {.MissionTitleCode = _current->Terms->Title,
                            .Rewards = std::move(lines),
                            .Claim = claim,
                            .IsCampaignMission = true,
                            .HaveNextMission = std::bind_front(_world.HaveNextMission, _current->Terms->Chain),
                            .EndingCode = EndsTheStory(*_current->Terms, *_world.Content) ? "campaign_ending" : ""},
                           _aftermath);
    window->OnNextButtonClicked().Subscribe([choice] { *choice = CampaignChoice::Next; }).AddTo(_aftermath);
    window->OnGarageButtonClicked().Subscribe([choice] { *choice = CampaignChoice::Garage; }).AddTo(_aftermath);
    window.OnClosed()
        .Subscribe([this, choice] {
            if (*choice)
                Choose(**choice);
        })
        .AddTo(_aftermath);
    window.AddTo(_aftermath);
    // What is refused while the window is up can be ridden again at once.
    claim->State()
        .When(PayState::Refused)
        .Subscribe([this, claim, window] {
            // If the player has already closed the rewards, the refusal opens no further window.
            if (!window)
                return;
            // With no button clicked, this close sends no choice, so the player decides in the
            // failure window instead.
            window.Close();
            ShowFailure("{0}", {claim->Refusal()});
        })
        .AddTo(_aftermath);
}
}
