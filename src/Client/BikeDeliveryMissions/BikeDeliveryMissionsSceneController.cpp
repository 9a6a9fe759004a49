/*
 * Keeps the start points in step with the delivery on offer and turns a stop at one of them into a
 * ride. RestartSystem empties `_shown` and fills it with the points that IsStartable accepts; a
 * stop there leads to OnStartInteraction, which puts the offer to the player and has the system
 * start the mission. A restart follows a changed offer, the end of a ride or a call from the
 * tutorial. Whatever belongs to the shown points lives in `_shown`, so emptying it also ends their
 * subscriptions.
 */
#include "Client/BikeDeliveryMissions/BikeDeliveryMissionsSceneController.h"

#include "Client/BikeDeliveryMissions/BikeDeliveryMissionsSystem.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryOffer.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryPoints.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Offer/OfferMission.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
namespace
{
using StartPoint = BikeDeliveryMissionStartPoint;
}

void BikeDeliveryMissionsSceneController::Init()
{
    for (const Ref<StartPoint>& point : InputParams().Points)
    {
        point->GetSceneObject().SetActive(false);
        point->HideLinkedPoints();
    }
    // A section brings both, one after the other.
    const User& user = *InputParams().Client->User;
    // Compares the mission code and the availability as a pair, so a signal that changes neither
    // causes no restart: ("a", true) after ("a", true) is dropped, ("b", true) is not. The pair at
    // the start serves only for comparison and is skipped, which leaves the first showing to an
    // explicit call.
    BikeDeliveryOfferChanged(user)
        .StartWith()
        .Map([&user] {
            return std::pair(user.BikeDeliveryMissions().MissionCode().Value(), IsBikeDeliveryOffered(user));
        })
        .SkipRepeats()
        .Skip(1)
        .Filter([this] { return !_isTutorialUsed; })
        .Subscribe([this] { RestartSystem(); })
        .AddTo(Disposables());
    // The current value is skipped because it may be null before there has been a ride; from then
    // on null means that one has ended.
    InputParams()
        .System->RuntimeMission()
        .SkipCurrent()
        .When(nullptr)
        .Subscribe([this] { _afterRide = OfferAgainUnlessPlayed(); })
        .AddTo(Disposables());
    AtDispose([this] {
        _afterRide.Clear();
        _shown.Clear();
    });
}

/// The end of a ride changes the offer, unless the server refuses it.
Task<> BikeDeliveryMissionsSceneController::OfferAgainUnlessPlayed()
{
    // By then the server has been told.
    co_await NextFrame();
    co_await WhenEnded(InputParams().System->Report());
    // If a changed offer has already brought the starts back, they are left alone. After a refused
    // report no such change comes, and this restart is what shows them again.
    if (_shown.Count() == 0)
        RestartSystem();
}

void BikeDeliveryMissionsSceneController::TutorialForceStateUpdate(bool isTutorialUsed)
{
    _isTutorialUsed = isTutorialUsed;
    RestartSystem();
}

void BikeDeliveryMissionsSceneController::RestartSystem()
{
    const Params& given = InputParams();
    _shown.Clear();
    // Comes after the clearing, so a restart in the middle of a ride hides the starts and adds
    // none.
    if (given.System->Mission())
        return;

    const WebContent::BikeDeliveryMissions* offered = Offered();
    for (const Ref<StartPoint>& point : given.Points)
    {
        if (!IsStartable(*point))
            continue;
        // A point picked by the tutorial need not be the one on offer; it is then shown without a
        // record.
        const bool isHere = offered && offered->MissionEditorCode == point->MissionEditorCode();
        point->Init({isHere ? offered : nullptr, given.Tracker, given.ActiveMissionObserver, given.Showcase})
            .AddTo(_shown);
        point->OnBikeStopped().Subscribe([this, point] { OnStartInteraction(point); }).AddTo(_shown);
    }
}

const WebContent::BikeDeliveryMissions* BikeDeliveryMissionsSceneController::Offered() const
{
    const ClientServices& client = *InputParams().Client;
    return client.Content->BikeDeliveryMissions.Find(client.User->BikeDeliveryMissions().MissionCode().Value());
}

bool BikeDeliveryMissionsSceneController::IsStartable(const StartPoint& point) const
{
    // The tutorial's choice goes before the other conditions: neither the tutorial step nor the
    // offer is looked at.
    if (_singlePointCode)
        return point.MissionEditorCode() == *_singlePointCode;
    const ClientServices& client = *InputParams().Client;
    return client.Tutorial->IsAllowedOnStep(TutorialIndex::BikeCollect) && IsBikeDeliveryOffered(*client.User) &&
           Offered() && Offered()->MissionEditorCode == point.MissionEditorCode();
}

void BikeDeliveryMissionsSceneController::OnStartInteraction(Ref<StartPoint> point)
{
    const ClientServices& client = *InputParams().Client;
    if (IsMissionOnOffer(*client.WindowManager))
        return;
    // Only this refusal is explained to the player. An offer that is already open, or a mission
    // that cannot start, ends the attempt silently.
    if (InputParams().ActiveMissionObserver->HasActiveMission())
    {
        GetNotificationWindow()->InfoNotifier(InputParams().ActiveMissionObserver->RefusalPhrase());
        return;
    }
    const UserBikeDeliveryMissions& offer = client.User->BikeDeliveryMissions();
    if (!offer.CanStartMission() || !Offered())
        return;

    const auto start = [this, point] {
        InputParams().System->TryStartMission(*point);
        // TryStartMission returns nothing, so the mission's presence tells whether it worked; if
        // not, the starts stay. The clearing comes last because `_shown` also holds the
        // subscription that runs this.
        if (InputParams().System->Mission())
            _shown.Clear();
    };
    // The tutorial's offer stands for as long as it takes.
    const int64_t secondsLeft = _isTutorialUsed ? 0 : offer.GetOfferTimeLeft();
    OfferMission(client.WindowManager, client.Tutorial, point->OfferOf(*Offered(), secondsLeft))
        .When(true)
        .Subscribe(start)
        .AddTo(_shown);
}
}
