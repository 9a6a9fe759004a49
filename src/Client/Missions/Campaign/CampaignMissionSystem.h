#pragma once

#include "Client/Missions/Campaign/CampaignData.h"
#include "Client/Missions/IMissionsSystem.h"
#include "Client/Missions/Offer/MissionOffer.h"
#include "Client/Missions/Windows/MissionRewardLine.h"
#include "Client/UI/Localization/PhraseValue.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
class ActiveMissionObserver;
class IServerPlayer;
class IWindowManager;
class MoneyViews;
class RewardClaim;

/// What the missions of campaigns are played with.
struct CampaignWorld
{
    const Game::Content* Content = nullptr;
    Ref<UserCampaign> Server;
    Ref<IServerPlayer> Player;
    Ref<ActiveMissionObserver> Observer;
    Ref<IWindowManager> Windows;
    Ref<Game::MoneyViews> MoneyViews;
    /// Whether there is another to offer after a mission of that campaign.
    std::function<bool(int campaignId)> HaveNextMission;
    /// The world is about to end.
    Observable<> Leaving;
};

/// What the player wants after a mission of a campaign.
enum class CampaignChoice
{
    Next,
    Repeat,
    Garage,
};

int StageNumberOf(const CampaignMissionData& mission);
std::string LevelNameOf(const CampaignMissionData& mission);

/// A mission of the city's own kind, as reports see it in a campaign.
template <class Mission>
class InCampaign final : public Mission
{
public:
    template <class... Arguments>
    explicit InCampaign(CampaignMission context, Arguments&&... arguments)
        : Mission(std::forward<Arguments>(arguments)...), _context(std::move(context))
    {
    }

    const CampaignMission& CampaignContext() const { return _context; }
    Observable<> Expired() const override { return Streams::Never(); }
    int AnalyticsStageNumber() const override { return StageNumberOf(*_context); }
    std::string AnalyticsLevelName() const override { return LevelNameOf(*_context); }

private:
    CampaignMission _context;
};

/// Plays the campaigns' missions of one kind. This base leads from a mission's end to what follows: it claims the
/// reward, shows it or the reason of the loss, and tells what the player chooses there.
class CampaignMissionSystem : public Object, public IMissionsSystem
{
public:
    /// What a player is told of a mission before taking it.
    MissionOffer OfferOf(const CampaignMission& mission) const;
    void StartMission(CampaignMission mission);
    /// Fires with the mission that has ended, once its windows have closed.
    Observable<std::pair<CampaignChoice, CampaignMission>> Chosen() const { return _chosen; }

    bool IsMissionActive() const { return _activeMission.Value() != nullptr; }
    /// The last that was started, also after its end.
    const CampaignMission& CurrentCampaignMissionData() const { return _current; }
    /// The player gives up, and is told so.
    void RejectCurrentMission();
    /// Ends all that is under way, and reports nothing.
    void Dispose();

    std::shared_ptr<IMission> Mission() const final { return _activeMission.Value(); }
    Observable<MissionChange> Changed() const final;
    Observable<MissionType> ChangedCountMissions() const final;
    Observable<std::shared_ptr<IMission>> MissionStarted() const final { return _missionStarted; }
    Observable<MissionResult> MissionFinished() const final { return _missionFinished; }
    Observable<> ActiveMissionChanged() const override { return _activeMission.AsUnit(); }
    bool DropCurrentMission() final;

protected:
    explicit CampaignMissionSystem(const CampaignWorld& world);

    /// The offer as the city would make it. The base adds the campaign's texts, its bonus and the mission's area.
    virtual MissionOffer OfferOfTheCity(const CampaignMission& mission) const = 0;
    /// Begins the ride. All that it changes goes into `_ride`.
    virtual std::shared_ptr<IMission> Ride(const CampaignMission& mission) = 0;
    // How a ride is reported that the player gives up, and one that is dropped for something else.
    virtual std::string CanceledResult() const = 0;
    virtual std::string DroppedResult() const { return CanceledResult(); }

    // The end of a ride. Only the first counts.
    /// The server is told all `amounts` of the ride, also those that are 0.
    void Win(std::string_view result, std::vector<MissionRewardLine> lines, const std::vector<int>& amounts);
    void Lose(std::string_view result, std::string reasonCode);

    const CampaignWorld _world;
    /// Ends with the ride.
    DisposableGroup _ride;

private:
    std::vector<RewardMoney> BonusOf(const CampaignMissionData& mission) const;
    bool Finish(std::string_view result);
    void ShowFailure(std::string reasonCode, PhraseValues reasonValues = {});
    void ShowRewards(std::vector<MissionRewardLine> lines, std::shared_ptr<RewardClaim> claim);
    void Choose(CampaignChoice choice) { _chosen.Execute({choice, _current}); }

    CampaignMission _current;
    ReactiveProperty<std::shared_ptr<IMission>> _activeMission;
    bool _isFinishing = false;
    ReactiveCommand<std::shared_ptr<IMission>> _missionStarted;
    ReactiveCommand<MissionResult> _missionFinished;
    ReactiveCommand<std::pair<CampaignChoice, CampaignMission>> _chosen;
    /// The claim, and the windows after a ride.
    DisposableGroup _aftermath;
    DisposableGroup _disposables;
};
}
