/*
 * Puts one fixed bike delivery in place of the current offer, leads the player to its start and
 * waits until the ride is over, whatever its result. PlayTutorial first has a fresh offer drawn,
 * then AddTutorialMission lays the tutorial's offer over it and returns the handle that takes it
 * away again. GuidedAccept brings the player into the ride, and the riding system's current
 * mission tells when it begins and ends. Conclude then has another offer drawn.
 */
#include "Client/Tutorial/Steps/TutorialHardHandlerMissionBike.h"

#include "Client/BikeDeliveryMissions/BikeDeliveryMissionsSceneController.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryMissionsSystem.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Engine/Tasks/Waits.h"
#include "Runtime/Log.h"
#include "Shared/User/Diff.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
namespace
{
/// Seconds for which the tutorial's offer stands; longer than anybody plays.
constexpr int64_t OfferSeconds = 1'000'000;
/// Seconds from the end of the ride to the next offer, in which its result is read.
constexpr float PauseAfterRide = 5;
/// No hit takes the bike below this durability, so that it outlasts a beginner's crashes.
constexpr int LeastDurability = 33;
}

Task<> TutorialHardHandlerMissionBike::GetStartConditions()
{
    co_await FirstOf(Guide().WaitForWindowOpen<GarageMainWindow>(), Guide().WaitForPlayerReady());
}

std::string TutorialHardHandlerMissionBike::MissionCode() const
{
    return std::string(Guide().Client().Content->NewTutorialSettings->TutorialBikeDeliveryCode);
}

bool TutorialHardHandlerMissionBike::IsDone(int /*progress*/) const
{
    // The code has to match as well, since an ordinary offer that was played would otherwise count
    // as the tutorial's ride.
    const UserBikeDeliveryMissions& offer = Guide().Client().User->BikeDeliveryMissions();
    return offer.MissionCode().Value() == MissionCode() && offer.IsPlayed().Value();
}

Task<> TutorialHardHandlerMissionBike::PlayTutorial(bool firstRun, int /*progress*/)
{
    TutorialGuide& guide = Guide();
    const TutorialSystemParams& world = guide.World();
    const Content& content = *guide.Client().Content;
    const std::string code = MissionCode();
    const WebContent::BikeDeliveryMissions* record = content.BikeDeliveryMissions.Find(code);
    // Without a record the predicate fails for every start, so the one check below covers both a
    // missing record and a missing start.
    const auto point = std::ranges::find_if(world.BikeDeliveryPoints, [record](const auto& start) {
        return record && start->MissionEditorCode() == record->MissionEditorCode;
    });
    if (point == world.BikeDeliveryPoints.end())
    {
        Log::Error(Format("The tutorial's bike delivery '{0}' has no record or no start in this world", code));
        co_return;
    }

    if (firstRun)
        guide.BindWindowExitButton<GarageMainWindow>().AddTo(Bindings());
    DisposableSlot hint;
    hint = guide.ShowHintView("tutorial_306_text_12", {"Submit"});
    guide.SendTutorial("306_26_garagemain");
    co_await guide.WaitForPlayerReady();
    guide.SendTutorial("306_27_garageexitbtn");
    guide.SendTutorial("306_28_cityloading");

    hint = guide.ShowHintView("tutorial_306_text_13", {"Down"});
    UserBikeDeliveryMissions& offers = guide.Client().User->BikeDeliveryMissions();
    DisposableSlot enlarged;
    enlarged = guide.EnlargeGPSMark();
    // This has to end before AddTutorialMission runs, which saves the offer's state at that moment
    // and then lays its own over it.
    co_await WhenEnded(offers.ForceRegenerateMission());
    const Ref<BikeDeliveryMissionsSystem> rides = world.BikeDeliveries;
    // Shared with the subscription below. It stays empty until a result arrives, and an empty one
    // counts as not completed.
    const auto result = std::make_shared<std::string>();
    {
        DisposableGroup offer;
        rides->MissionFinished().Subscribe([result](const MissionResult& end) { *result = end.Result; }).AddTo(offer);
        AddTutorialMission(**point, code).AddTo(offer);
        rides->ProtectLentBike(LeastDurability).AddTo(offer);

        // Apart from the offer's group, because the arrow and the brake pointer go when the ride
        // begins, while the offer and the bike's protection must last until it ends.
        DisposableGroup leading;
        guide.ShowGPSArrow(code, (*point)->GetTransform().Position()).AddTo(leading);
        guide.BindStopButtonHint(StopAreaType::Mission).AddTo(leading);
        const std::function<bool()> hasBegun = [rides] { return rides->Mission() != nullptr; };
        co_await guide.GuidedAccept(MissionType::BikeDelivery, hasBegun, "306_30_startmotodeliverybtn");
        leading.Clear();
        hint = guide.ShowHintView("tutorial_306_text_14", {"Nitro"});
        // Ends on a failed or abandoned ride too, as it asks only whether a mission is still
        // there.
        const Task<> ride = WaitUntil([rides] { return !rides->Mission(); });
        co_await ride;
        hint.Clear();
        enlarged.Clear();
        // The flag is sent as "1" for a completed ride and as "0" for any other result.
        guide.SendTutorial("306_31_motodeliveryfail", *result == EnumText(BikeDeliveryCompletion::Completed));
    }
}

Task<> TutorialHardHandlerMissionBike::Conclude(int /*progress*/)
{
    // The pause comes first, so that the new offer does not replace the ride's while its result is
    // being read.
    co_await Delay(PauseAfterRide);
    co_await WhenEnded(Guide().Client().User->BikeDeliveryMissions().ForceRegenerateMission());
}

Disposable TutorialHardHandlerMissionBike::AddTutorialMission(const BikeDeliveryMissionStartPoint& point,
                                                              const std::string& code)
{
    const TutorialSystemParams& world = Guide().World();
    const Ref<UserBikeDeliveryMissions> offers = &Guide().Client().User->BikeDeliveryMissions();
    const Ref<BikeDeliveryMissionsSceneController> dealers = world.BikeDealers;
    // Must be read before ApplyDiff, or the state handed to BlockServerSend would already be the
    // tutorial's.
    const Diff serverState = offers->GetState();
    const int64_t end = world.ServerTime->GetTimeSec() + OfferSeconds;
    Diff tutorialState;
    // Not played yet, with both times far ahead: at server time 5,000 they are 1,005,000.
    tutorialState.bikeDeliveryMissions = {code, false, end, end};
    offers->ApplyDiff(tutorialState);
    offers->BlockServerSend(serverState);
    dealers->SetSinglePoint(point.MissionEditorCode());
    dealers->TutorialForceStateUpdate(true);
    // Holds the offers and the dealers themselves rather than this handler, and undoes the single
    // point, the send block and the forced update.
    return Disposable::FromAction([offers, dealers] {
        dealers->SetSinglePoint(std::nullopt);
        offers->UnblockServerSend();
        dealers->TutorialForceStateUpdate(false);
    });
}
}
