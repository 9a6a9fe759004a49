#pragma once

#include "Client/Missions/Campaign/CampaignMissionSystem.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Initializable.h"

namespace Game
{
class CustomRespawner;
class GaragesSystem;
class TutorialGate;

struct CampaignControllerParams
{
    const Game::Content* Content = nullptr;
    Ref<UserCampaign> Server;
    Ref<CampaignConfig> Config;
    /// The places in this world.
    std::vector<Ref<CampaignMissionSceneData>> Missions;
    std::vector<Ref<CampaignMissionSystem>> Systems;
    Ref<Game::CustomRespawner> CustomRespawner;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    Ref<Game::GaragesSystem> GaragesSystem;
    Ref<IWindowManager> Windows;
    Ref<TutorialGate> Tutorial;
};

/// The campaigns as the player finds them: which are open, and what follows what. It brings the player to the start of
/// a mission, offers it there, and leads on from its end.
class CampaignController final : public Initializable<CampaignControllerParams>
{
    INITIALIZABLE(CampaignController, CampaignControllerParams)

    /// The campaigns that have a mission in this world, as the server last told of them.
    const std::vector<CampaignData>& Campaigns() const { return _campaigns; }
    bool HaveNextMission(int campaignId) const { return NextMissionAfter(_campaigns, campaignId) != nullptr; }

    /// Takes the player to its start, out of the garage if need be, and offers it there. Who declines one that was
    /// started from the garage is brought back. Delivers the answer once; another start ends this one without any.
    /// Whoever is in another mission by then is only told so. The functions may be none: the player has arrived, and
    /// the offer is up.
    Observable<bool> StartMission(const CampaignMission& mission, bool isFromGarage,
                                  std::function<void()> onSpawn = nullptr,
                                  std::function<void()> onAcceptWindowShown = nullptr);
    /// The first open mission of the first open campaign, as from the garage. Delivers false if there is none.
    Observable<bool> StartTutorialMission(std::function<void()> onSpawn, std::function<void()> onAcceptWindowShown);
    /// True from the start until the player has answered the offer.
    bool IsMissionSelecting() const { return _isMissionSelecting; }

    Observable<> MissionStarted() const;
    /// The player has chosen what follows the end of a mission.
    Observable<> Chosen() const { return _chosen; }
    bool IsCampaignMissionActive() const;

private:
    void Init() override;
    void PrepareCampaignData();
    CampaignMissionSystem& SystemOf(MissionType type) const;
    bool IsRefused() const;
    Task<bool> Lead(CampaignMission mission, bool isFromGarage, std::function<void()> onSpawn,
                    std::function<void()> onAcceptWindowShown);
    Disposable ShowPlace(const CampaignMissionData& mission) const;
    Disposable BeginSelecting();
    void OnChosen(CampaignChoice choice, const CampaignMissionData& mission);

    std::vector<CampaignData> _campaigns;
    bool _isMissionSelecting = false;
    ReactiveCommand<> _chosen;
    DisposableSlot _start;
    /// Held from the start of a mission until it has ended or was declined.
    DisposableSlot _place;
};
}
