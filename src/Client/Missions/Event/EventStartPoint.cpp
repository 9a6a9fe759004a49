/*
 * Ties one place in the city to one event at a time and tells the player waiting there what to
 * expect. Show ends what hung on the event before; Init then hooks ticks, phase colours and
 * notices to the new model, whose disposal hides the point again. A request to register leaves
 * only as an event id, for which EventSystemBase finds the session. Event() and World() read the
 * input params, so an event must have been shown first.
 */
#include "Client/Missions/Event/EventStartPoint.h"

#include "Client/Events/Views/EventNotices.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/Zones/ZoneOutline.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/Sync/NetworkPlayerEventParams.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_DERIVED(EventStartPoint, PointInCityBase, FIELD(_missionZoneName), FIELD(_startZone), FIELD(_startZoneScaler),
                 FIELD(_announcedColor), FIELD(_pendingColor), FIELD(_startedColor));

namespace
{
// Metres by which a rider may be below a zone's lowest corner, and above its highest.
constexpr float ZoneDepth = 1;
constexpr float ZoneHeight = 4;
}

void EventStartPoint::OnCreated()
{
    PointInCityBase::OnCreated();
    // A point that has its event by now stays in sight; one without is hidden until ShowPhase.
    SetSeen(IsInitialized().Value());
}

void EventStartPoint::Show(const std::shared_ptr<EventModel>& event, const EventWorld& world)
{
    // The scan in EventSystemBase can offer the same model every few seconds; without this, each
    // pass would rebuild the subscriptions.
    if (InputParams().EventData == event)
        return;
    // This also hides the look, so SetSeen finds it inactive and can play the scaler for the new
    // event.
    Dispose();
    PointInCity<Params>::Init({event, world});
}

void EventStartPoint::Init()
{
    PointInCityBase::Init();
    Streams::Interval(CheckInZoneTimeInterval, Clock::Real).Subscribe([this] { OnTick(); }).AddTo(Disposables());
    Event().State().Subscribe([this](EventStates state) { ShowPhase(state); }).AddTo(Disposables());
    Event().Disposed().Subscribe([this] { Dispose(); }).AddTo(Disposables());
    OnBikeStopped()
        .Subscribe([this] {
            if (Event().AllowOtherActivities())
                TellThatItCountsAnywhere(Event());
            else
                TellWhoWaits();
        })
        .AddTo(Disposables());
    // The server may have refused, again and again, to let in someone who stands here.
    Event().Expired().Subscribe([this] { TellWhoWaits(); }).AddTo(Disposables());
    AtDispose([this] { SetSeen(false); });
}

void EventStartPoint::ShowPhase(EventStates state)
{
    SetSeen(Event().IsAvailable());
    SetColor(state == EventStates::Started   ? _startedColor
             : state == EventStates::Pending ? _pendingColor
                                             : _announcedColor);
    UpdateVisual();
}

void EventStartPoint::TellWhoWaits() const
{
    const Ref<ISyncEventParams> own = World().Player->EventParams();
    const bool takesPart = own && own->CurrentEventId() == Event().ID();
    const bool isFree = !takesPart && !World().Observer->HasActiveMission();
    if (!isFree || !Event().IsAvailable() || !IsPlayerInStartZone(*World().Player))
        return;
    const int64_t secondsToStart = Event().StartUtcTime() - Event().ServerUtcTimeNow();
    // Named, as two may gather at one spot.
    const PhraseValue name = PhraseValue::Phrase(Event().EventType().TitlePhrase);
    // With 90 seconds to go, the notice gets 90. At 2 or fewer nothing is said, unless the event
    // is Started and closed to newcomers.
    if (secondsToStart > SecondsBeforeStartToRegister && IsBikeAdmitted())
        GetNotificationWindow()->InfoNotifierWithTime("event_wait_here", static_cast<double>(secondsToStart), {name});
    else if (Event().State().Value() == EventStates::Started && !CanBeJoined())
        GetNotificationWindow()->InfoNotifier("event_begun", {name});
}

bool EventStartPoint::CanBeJoined() const
{
    return IsAboutToStart() ||
           (Event().State().Value() == EventStates::Started && !Event().Kind().IsRace && !Event().IsTooLateToJoin());
}

void EventStartPoint::SetSeen(bool isSeen) const
{
    SceneObject& look = *GetSceneObject().FindChild("Look");
    // Read before SetActive: only the step from hidden to seen restarts the scaler, though
    // ShowPhase comes here at each change of state.
    const bool appears = isSeen && !look.IsActive();
    look.SetActive(isSeen);
    if (appears)
        RestartSafe(_startZoneScaler);
}

bool EventStartPoint::IsPlayerInStartZone(const IPlayer& player) const
{
    // A zone with corners between heights 10 and 12 takes riders from 9 to 16.
    return _startZone && player.CheckIsReady() && _startZone->Contains(player.WorldPosition(), -ZoneDepth, ZoneHeight);
}

bool EventStartPoint::IsAboutToStart() const
{
    return Event().State().Value() == EventStates::Pending && Event().TimeLeft() <= SecondsBeforeStartToRegister;
}

void EventStartPoint::AskToRegister()
{
    // Asked at 100, it stays silent at 109.5 and fires again at 110. The time belongs to the
    // point, so a newly shown event shares the pause.
    if (_lastRegistrationTime && Time::RealNow() - *_lastRegistrationTime < SecondsBeforeNextTryRegistration)
        return;
    _lastRegistrationTime = Time::RealNow();
    _onPlayerRegisterToEvent.Execute(Event().ID());
}

bool RidesBikeOfType(const IPlayer& player, const Content& content, std::span<const std::string> bikeTypes)
{
    const Ref<PlayerBike> bike = player.Bike().Value();
    // No bike, or an id that the content lacks, leaves the record null and gives false.
    const WebContent::Bikes* record = bike ? content.Bikes.Find(bike->Id()) : nullptr;
    return record && std::ranges::count(bikeTypes, std::string_view(record->Type)) > 0;
}
}
