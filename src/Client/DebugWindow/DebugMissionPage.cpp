/*
 * Places test missions in a line ahead of the rider and starts them at once. Init adds the buttons
 * and fills the choice of mechanisms. Each start checks for a rider, prepares the mission, drops
 * the current one and only then forces the new one. The follow mission has to wait for its making,
 * so it runs as a task that is tied to the present world.
 */
#include "Client/DebugWindow/DebugMissionPage.h"

#include "Client/DebugWindow/WorldDebugContext.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Engine/Canvas/DropDown.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(DebugMissionPage, DebugPage, FIELD(_deliveryDrop));

void DebugMissionPage::Init()
{
    DebugPage::Init();
    // Init may run again: the buttons are added once, while the mechanisms are read anew each
    // time.
    if (!_followButton)
        AddControls();
    FillMechanisms();
}

void DebugMissionPage::AddControls()
{
    const auto startFollowMission = [this] { StartFollowMission().AddTo(_disposable); };
    _followButton = &AddDebugActionUi("Add Follow Mission", std::function<void()>(startFollowMission));
    const DebugActionAbstract& delivery =
        AddDebugActionUi("Add Delivery Mission", std::function<void()>([this] { StartDeliveryMission(); }));
    // The choice stands before the button that it is for.
    _deliveryDrop->GetSceneObject().Parent()->SetSiblingIndex(delivery.GetSceneObject().SiblingIndex() - 1);
}

void DebugMissionPage::FillMechanisms()
{
    std::vector<std::string> types;
    for (const WebContent::Mechanisms& mechanism : Client().Content->Mechanisms)
        types.emplace_back(mechanism.Type);
    _deliveryDrop->SetOptions(std::move(types));
}

void DebugMissionPage::OnWorldUnloaded()
{
    // Comes before the base method, so that a waiting task ends while the world it uses is still
    // there.
    _disposable.Clear();
    DebugPage::OnWorldUnloaded();
}

Task<> DebugMissionPage::StartFollowMission()
{
    constexpr float MetresAhead = 10;
    constexpr float Radius = 2.5f;
    constexpr float Duration = 60;
    constexpr int Reward = 10;
    if (!HasRider() || !_world->World.Missions.FollowTutorial)
        co_return;

    // Keeps a second click from starting another mission meanwhile, and gives the button back on
    // each way out of the coroutine, early returns included. The button may be gone by then, hence
    // the check.
    struct Lock
    {
        explicit Lock(Button& button) : Locked(&button) { button.SetInteractable(false); }
        Lock(const Lock&) = delete;
        Lock& operator=(const Lock&) = delete;
        ~Lock()
        {
            if (Locked)
                Locked->SetInteractable(true);
        }
        Ref<Button> Locked;
    };
    const Lock lock(_followButton->Button());

    const Task<std::string> generation = _world->World.Missions.FollowTutorial->GenerateNewMission(
        "CustomMissionId", {GetTargetPosition(MetresAhead), Radius}, Duration, Reward, FollowMissionTargetType::Car);
    const std::string id = co_await generation;
    co_await NextFrame();

    ClientFollowMissionSystem& pursuits = _world->World.Missions.Pursuits;
    const auto isIt = [&](const ClientFollowMissionSystem::Offer& offer) { return offer->ID() == id; };
    // Looked up before the cancel, so that a failed start leaves the running mission alone.
    if (std::ranges::none_of(pursuits.AvailableMissions(), isIt))
    {
        Log::Error("The follow mission was made, but is not on offer");
        co_return;
    }
    CancelAnyCurrentMission();
    pursuits.ForceMissionStart(id);
}

void DebugMissionPage::StartDeliveryMission()
{
    constexpr const char* Id = "Tutorial mission";
    constexpr double Day = 24 * 60 * 60;
    if (!HasRider())
        return Log::Error("Cant RestartMission. localPlayer is null.");

    DeliveryTerms terms{.Id = Id,
                        .Title = Id,
                        .StartPointData = {MissionPointType::Start, GetTargetPosition(10)},
                        .PackageType = DeliveryMissionPackageTypes::Box,
                        .LifeTime = Day,
                        .Reward = 100,
                        .RewardRate = 1};
    // With the start at 10 metres, the finishes follow in the same line at 20, 40 and 60.
    for (const float distance : {20.f, 40.f, 60.f})
        terms.EndPointsData.push_back({MissionPointType::Finish, GetTargetPosition(distance)});
    const auto& mechanisms = Client().Content->Mechanisms;
    // The choice is an index into the list that filled the dropdown. If that list is empty, no
    // mechanism is set.
    if (_deliveryDrop->Value() < std::ssize(mechanisms))
        terms.MechanismId = (mechanisms.begin() + _deliveryDrop->Value())->Id;

    CancelAnyCurrentMission();
    DeliveryMissionsSystem& deliveries = _world->World.Missions.Deliveries;
    const auto mission = std::make_shared<DeliveryMission>(std::move(terms));
    // Takes the district where the player stands, not that of the start point. The mission is
    // added before it is started, and both calls get the same object.
    deliveries.AddCustomMission(mission, deliveries.DistrictIdAt(_world->World.Riding.LocalPlayer->WorldPosition()));
    deliveries.ForceMissionStart(mission);
}

bool DebugMissionPage::HasRider() const
{
    // Takes for granted that a world has a local player; what may be absent is the character.
    return _world && _world->World.Riding.LocalPlayer->Character().Value();
}

void DebugMissionPage::CancelAnyCurrentMission() const
{
    if (_world && _world->World.Missions.Controller.IsAnyMissionActive())
        _world->World.Missions.Controller.DropCurrentMission();
}

Vector3 DebugMissionPage::GetTargetPosition(float distance) const
{
    const auto [position, direction] =
        _world->World.Riding.LocalPlayer->Character().Value()->GetPlayerPositionAndDirection();
    // Callers check HasRider first, as the character is used directly. From (3, 0, 5) with
    // direction (0, 0, 1), a distance of 10 gives (3, 0, 15).
    return position + direction * distance;
}
}
