/*
 * Connects fast tracks to the windows around them: a stop at a start becomes an offer, and the end
 * of a run becomes a reward or a failure window. The trigger system first checks for an offer on
 * screen, an active mission and the required bike type; a yes to the offer then calls StartMission
 * on the shared FastTrackMissionsSystem. That system's RunEnded stream later hands the result to
 * the reward system, which makes the FinishMission call for a success and shows a window for it.
 */
#include "Client/FastTrackMissions/FastTrackWindows.h"

#include "Client/Bank/RewardClaim.h"
#include "Client/FastTrackMissions/FastTrackMissionsSystem.h"
#include "Client/FastTrackMissions/FastTrackPoints.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Offer/OfferMission.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/ShowMissionRewards.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Shared/User/Parts/UserFastTrackMissions.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
namespace
{
constexpr const char* TitleCode = "quest_controlpoints_title";
constexpr const char* FastTrackMissionFailedReasonCode = "quest_failscreen_reson_nocontrolpoints";

// Works out the pay from BestBefore, the best as it stood before this run, so the lines don't
// depend on whether a new best has been stored meanwhile. The base line appears only if the reward
// has a base; the points line is added in every case, so the list is never empty.
std::vector<MissionRewardLine> LinesOf(const FastTrackResult& result, const Content& content)
{
    const std::string money = content.UiSettings->SoftMoneyCode;
    const auto reward =
        FastTrackReward::Of(content.FastTrackMissions.At(result.Code), result.BestBefore, result.PointsReachedCount);
    std::vector<MissionRewardLine> lines;
    if (reward.Base)
        lines.push_back({"quest_reward_base", money, *reward.Base});
    lines.push_back({"quest_reward_pointsnumber", money, reward.Points});
    return lines;
}
}

// The code must belong to a track that has both a start point in the scene and a record in the
// content, as both are used unchecked.
MissionOffer FastTrackOfferOf(const std::string& code, const FastTrackMissionsSystem& system)
{
    const Content& content = *ClientDependenciesAsset::Instance().Content;
    const FastTrackMissionStartPointContent& start = *system.GetMissionSceneContent(code);
    const WebContent::FastTrackMissions& record = content.FastTrackMissions.At(code);
    const std::string money = content.UiSettings->SoftMoneyCode;
    const int best = system.BestOf(code);
    const Vector3 position = start.GetTransform().Position();

    // The bike types are passed as a function that refers to the content's record, so the content
    // has to outlive the offer. The cast of the time left cuts off any fraction: 59.9 seconds
    // would become 59.
    MissionOffer offer{.Type = MissionType::FastTrack,
                       .Name = {TitleCode},
                       .DescriptionCode = "quest_startscreen_text_controlpoints",
                       .LifeSeconds = static_cast<int>(system.GetRegenerationTimeleftSec()),
                       .Widgets = {BikeTypeWidgetParams{[&record] { return RequiredBikeTypesOf(record); },
                                                        "quest_controlpoints_mototype"},
                                   DurationWidgetParams{record.DurationSec},
                                   FastTrackDepthWidgetParams{best, static_cast<int>(start.Route().size())},
                                   BonusRewardSimpleWidgetParams{{money, record.PointRewardAmount}}},
                       .MapCenter = position,
                       .Markers = {{SimpleMapMarkerKind::FastTrack, position}}};
    // With a best of 0 the offer takes the track's own description and adds the base reward. With
    // a best of 3, say, it keeps the general text and names only the pay for a point.
    if (best == 0)
    {
        offer.DescriptionCode = record.DescriptionCode;
        offer.BaseReward = {money, record.BaseRewardAmount};
    }
    return offer;
}

void FastTrackMissionsTriggerSystem::Init()
{
    for (const Ref<FastTrackMissionStartPointContent>& root : InputParams().Roots)
        root->OnBikeStopped().Subscribe([this, root] { OnFastTrackMissionAreaEntered(*root); }).AddTo(Disposables());
    // The offer may have been one of yesterday's.
    InputParams().System->Redrawn().Subscribe([this] { _answer.Clear(); }).AddTo(Disposables());
    // The slot is a member apart from Disposables(), so it needs its own clearing; otherwise a
    // late yes could still start a mission.
    AtDispose([this] { _answer.Clear(); });
}

void FastTrackMissionsTriggerSystem::OnFastTrackMissionAreaEntered(const FastTrackMissionStartPointContent& startPoint)
{
    const ClientServices& client = *InputParams().Client;
    const Ref<FastTrackMissionsSystem> system = InputParams().System;
    const std::string code = startPoint.Code();
    // A rider may stop again while an offer is open. Returning here leaves that offer and its
    // _answer untouched.
    if (IsMissionOnOffer(*client.WindowManager))
        return;

    if (InputParams().ActiveMissionObserver->HasActiveMission())
        GetNotificationWindow()->InfoNotifier(InputParams().ActiveMissionObserver->RefusalPhrase());
    else if (!system->IsRequiredBikeEquipped(code))
    {
        // Refers to the content's record and not to a local, so the function can still be called
        // after this method has returned.
        const auto nameTypes = [&record = client.Content->FastTrackMissions.At(code)] {
            return RequiredBikeTypesOf(record);
        };
        GetNotificationWindow()->ErrorNotifier(
            "{0} {1}", {PhraseValue::Phrase("quest_hud_controlpoints_err_wrongmoto"), PhraseValue::Told(nameTypes)});
    }
    else
        _answer = OfferMission(client.WindowManager, client.Tutorial, FastTrackOfferOf(code, *system))
                      .When(true)
                      .Subscribe([system, code] { system->StartMission(code); });
}

void FastTrackMissionsRewardSystem::Init()
{
    const Observable<FastTrackResult> ended = InputParams().System->RunEnded();
    ended.Subscribe([this](const FastTrackResult& result) { OnMissionFinished(result); }).AddTo(Disposables());
}

void FastTrackMissionsRewardSystem::OnMissionFinished(const FastTrackResult& result)
{
    const ClientServices& client = *InputParams().Client;
    if (result.AssignedType == FastTrackResult::Type::Succeeded)
    {
        // The call goes out before the window is shown, so the claim does not wait for the player
        // to close anything. The window gets the claim to follow, while its lines come from the
        // result alone.
        const RpcCall call = client.User->FastTrackMissions().FinishMission(result.Code, result.PointsReachedCount);
        const std::shared_ptr<RewardClaim> claim = RewardClaim::Follow(call, FastTrackReward::ThingOf(result.Code));
        ShowMissionRewards(client.WindowManager, InputParams().MoneyViews, TitleCode, LinesOf(result, *client.Content),
                           claim, Disposables());
    }
    else if (result.AssignedType != FastTrackResult::Type::None)
        client.WindowManager->Show<MissionFailureWindow>({{TitleCode}, FastTrackMissionFailedReasonCode})
            .AddTo(Disposables());
}
}
