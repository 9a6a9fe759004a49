#include "Client/Missions/Campaign/CampaignController.h"

#include "Client/Garages/GaragesSystem.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Missions/Offer/OfferMission.h"
#include "Client/Respawn/CustomRespawner.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserCampaign.h"
#include "WebContent/Records/CampaignRecords.h"

namespace Game
{
void CampaignController::Init()
{
    const Params& given = InputParams();
    for (const Ref<CampaignMissionSystem>& system : given.Systems)
    {
        system->Chosen()
            .Subscribe([this](const std::pair<CampaignChoice, CampaignMission>& chosen) {
                OnChosen(chosen.first, *chosen.second);
            })
            .AddTo(Disposables());
        system->MissionFinished().Subscribe([this] { _place.Clear(); }).AddTo(Disposables());
    }
    // Whoever is taken away before the answer is not kept from other missions.
    given.GaragesSystem->IsGarageOpen()
        .SkipCurrent()
        .When(true)
        .Filter([this] { return _isMissionSelecting; })
        .Subscribe([this] {
            _start.Clear();
            _place.Clear();
        })
        .AddTo(Disposables());
    given.Server->Updated().StartWith().Subscribe([this] { PrepareCampaignData(); }).AddTo(Disposables());
    AtDispose([this] {
        _start.Clear();
        _place.Clear();
    });
}

void CampaignController::PrepareCampaignData()
{
    const Params& given = InputParams();
    _campaigns = PrepareCampaigns(*given.Content, *given.Server, given.Missions, given.Config->ForceUnlockAllCampaigns);
}

CampaignMissionSystem& CampaignController::SystemOf(MissionType type) const
{
    return **std::ranges::find_if(InputParams().Systems, [type](const auto& system) { return system->Type() == type; });
}

Observable<> CampaignController::MissionStarted() const
{
    std::vector<Observable<std::shared_ptr<IMission>>> started;
    for (const Ref<CampaignMissionSystem>& system : InputParams().Systems)
        started.push_back(system->MissionStarted());
    return Streams::Merge(started).AsUnit();
}

bool CampaignController::IsCampaignMissionActive() const
{
    return std::ranges::any_of(InputParams().Systems, [](const auto& system) { return system->IsMissionActive(); });
}

// The way into a mission

Observable<bool> CampaignController::StartMission(const CampaignMission& mission, bool isFromGarage,
                                                  std::function<void()> onSpawn,
                                                  std::function<void()> onAcceptWindowShown)
{
    if (IsRefused())
        return Streams::Return(false);
    _start.Clear();
    const Task<bool> answer = Lead(mission, isFromGarage, std::move(onSpawn), std::move(onAcceptWindowShown));
    _start = answer;
    return ResultStream(answer);
}

/// An event may have begun behind the window in which the player has chosen, and is not dropped for it.
bool CampaignController::IsRefused() const
{
    const ActiveMissionObserver& missions = *InputParams().ActiveMissionObserver;
    if (!missions.CurrentActiveMission())
        return false;
    GetNotificationWindow()->InfoNotifier(missions.RefusalPhrase());
    return true;
}

Observable<bool> CampaignController::StartTutorialMission(std::function<void()> onSpawn,
                                                          std::function<void()> onAcceptWindowShown)
{
    const auto campaign = std::ranges::find_if(_campaigns, &CampaignData::IsUnlocked);
    if (campaign != _campaigns.end())
        for (const CampaignMission& mission : campaign->MissionsData)
            if (mission->IsUnlocked)
                return StartMission(mission, true, std::move(onSpawn), std::move(onAcceptWindowShown));
    Log::Error("First mission not found, that shouldn't happen: expected a campaign in the game data "
               "that is open from the start");
    return Streams::Return(false);
}

Task<bool> CampaignController::Lead(CampaignMission mission, bool isFromGarage, std::function<void()> onSpawn,
                                    std::function<void()> onAcceptWindowShown)
{
    const Params& given = InputParams();
    DisposableSlot selecting;
    selecting = BeginSelecting();
    _place = ShowPlace(*mission);

    const Task<Unit> arrived = FirstValue(given.GaragesSystem->CityLoadingWindowClosed());
    given.GaragesSystem->BringToCity({mission->Place->StartPosition(), mission->Place->StartDirection()});
    co_await arrived;
    if (onSpawn)
        onSpawn();

    CampaignMissionSystem& system = SystemOf(mission->MissionType);
    const Task<bool> answer = FirstValue(OfferMission(given.Windows, given.Tutorial, system.OfferOf(mission)));
    if (onAcceptWindowShown)
        onAcceptWindowShown();
    const bool isAccepted = co_await answer;

    selecting.Clear();
    if (isAccepted)
        system.StartMission(mission);
    else
    {
        _place.Clear();
        if (isFromGarage)
            given.GaragesSystem->OpenGarageRoom(true);
    }
    co_return isAccepted;
}

Disposable CampaignController::BeginSelecting()
{
    const auto set = [this, observer = InputParams().ActiveMissionObserver](bool isSelecting) {
        _isMissionSelecting = isSelecting;
        observer->SetSelectingCampaignMission(isSelecting);
    };
    set(true);
    return Disposable::FromAction([set] { set(false); });
}

Disposable CampaignController::ShowPlace(const CampaignMissionData& mission) const
{
    using enum RespawnPointData::PointType;
    const Ref<CustomRespawner> respawner = InputParams().CustomRespawner;
    respawner->SetRespawnPointsOfTypeActive(Campaign, false);
    respawner->SetRespawnPointsOfTypeWithTagActive(Campaign, mission.Id, true);
    return Disposable::FromAction([respawner, area = mission.Place->ShowArea()]() mutable {
        area.Dispose();
        respawner->SetRespawnPointsOfTypeActive(Campaign, false);
    });
}

// The way out of it

void CampaignController::OnChosen(CampaignChoice choice, const CampaignMissionData& mission)
{
    if (IsRefused())
        return;
    _chosen.Execute();
    switch (choice)
    {
    case CampaignChoice::Garage: InputParams().GaragesSystem->OpenGarageRoom(true); break;
    case CampaignChoice::Next:
        if (const CampaignMission next = NextMissionAfter(_campaigns, mission.Terms->Chain))
            StartMission(next, false);
        break;
    case CampaignChoice::Repeat:
        for (const CampaignData& campaign : _campaigns)
            for (const CampaignMission& known : campaign.MissionsData)
                if (known->Id == mission.Id)
                    return (void)StartMission(known, false);
        break;
    }
}
}
