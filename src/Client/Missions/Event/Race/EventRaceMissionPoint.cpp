/*
 * Decides when a rider at the gathering point is warned about the bike, registered or turned away.
 * ShowPhase handles the changes of the event's state and OnTick the time between them; both go by
 * the last state seen and by IsPlayerWaiting. A circuit race registers on the change to Started, a
 * city race from the tick shortly before it. The list of admitted bike types is rebuilt when the
 * server's data or the equipped bike changes.
 */
#include "Client/Missions/Event/Race/EventRaceMissionPoint.h"

#include "Client/ClientDependenciesAsset.h"
#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Event/Race/EventRaceTrackPoint.h"
#include "Client/Player/Bike/BikeColliderDetector.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(EventRaceMissionPoint, EventStartPoint, FIELD(_track), FIELD(_typeRequiredText), FIELD(_timer));

namespace
{
constexpr std::string_view NotAvailableBikeTypeFormat = "<color=#ff5c4e>{0}</color>";

double SecondsToStartOrEnd(const EventModel& event)
{
    // While the event runs the timer shows what is left of it, and otherwise the time to its
    // start.
    return event.State().Value() == EventStates::Started
               ? event.TimeLeft()
               : static_cast<double>(event.StartUtcTime() - event.ServerUtcTimeNow());
}
}

void EventRaceMissionPoint::Init()
{
    // The state of an earlier Init is dropped before the base class runs, so that a phase shown
    // from there would not be compared with an old one.
    _lastEventState = EventStates::Unknown;
    EventStartPoint::Init();
    _timer->Init({[event = InputParams().EventData] { return SecondsToStartOrEnd(*event); }}).AddTo(Disposables());
    Streams::Merge(Event().GeneratedDataUpdated(), World().User->Bikes().EquippedBikeId())
        .Subscribe([this] { UpdateRequiredBikeTypes(); })
        .AddTo(Disposables());
    GetSceneObject()
        .Find<BikeColliderDetector>()
        ->OnBikeEnter()
        .Filter([this] { return _lastEventState < EventStates::Started; })
        .Subscribe([this] { TellIfBikeIsNotValid(); })
        .AddTo(Disposables());
    OnBikeStopped().Subscribe([this] { RefuseIfBusy(); }).AddTo(Disposables());
}

void EventRaceMissionPoint::ShowPhase(EventStates state)
{
    EventStartPoint::ShowPhase(state);
    // Both states must have been seen in turn. A point that first shows the event when it is
    // already running goes from Unknown to Started and registers nobody.
    const bool hasJustStarted = state == EventStates::Started && _lastEventState == EventStates::Pending;
    _lastEventState = state;
    // This reaches riders who stood in the zone before the event became pending, and so do not
    // ride in again.
    if (state == EventStates::Pending && IsPlayerWaiting())
        TellIfBikeIsNotValid();
    if (hasJustStarted && Event().Kind() == EventKind::RaceTrack && IsPlayerWaiting())
        AskToRegister();
}

void EventRaceMissionPoint::OnTick()
{
    if (_lastEventState >= EventStates::Started || !IsPlayerWaiting())
        return;
    // After a notice at second 100, the ticks before second 130 skip the warning and go on to the
    // registration below. The tick that warns does not register.
    const bool wasJustTold =
        _lastBikeValidationTime && Time::RealNow() - *_lastBikeValidationTime < SecondsBeforeNextQueue;
    // The notice is a warning and no gate: who stays is registered all the same.
    if (!IsBikeAdmitted() && !wasJustTold)
        TellIfBikeIsNotValid();
    else if (Event().Kind() == EventKind::RaceCity && IsAboutToStart())
        AskToRegister();
}

/// None before the server has answered.
std::span<const std::string> EventRaceMissionPoint::RequiredBikeTypes() const
{
    const std::optional<GeneratedMissionInfoData>& run = Event().GeneratedData();
    return run ? run->BikeTypes : std::span<const std::string>();
}

void EventRaceMissionPoint::UpdateRequiredBikeTypes()
{
    const std::span types = RequiredBikeTypes();
    const WebContent::Bikes* bike = World().Content->Bikes.Find(World().User->Bikes().EquippedBikeId().Value());
    // The function keeps copies of the types and of the equipped type, because it is kept for
    // later calls, when the span may no longer be valid. With types A and B and a bike of type B,
    // A is coloured and B is plain.
    const auto list = [types = std::vector(types.begin(), types.end()),
                       equipped = bike ? std::string(bike->Type) : ""](const std::string&) {
        std::string text;
        for (const std::string& type : types)
        {
            const std::string name = ClientDependenciesAsset::Instance().LocalizationSystem->TextOf(type);
            text += (text.empty() ? "" : " ") + (type == equipped ? name : Format(NotAvailableBikeTypeFormat, name));
        }
        return text;
    };
    // Without required types the whole block around the label is hidden, not just its text.
    _typeRequiredText->GetSceneObject().Parent()->SetActive(!types.empty());
    _typesText = TextLabelExtensions::LocalizeThrough(_typeRequiredText, World().Content,
                                                      types.empty() ? "" : types.front(), list);
}

bool EventRaceMissionPoint::IsPlayerWaiting() const
{
    return !World().Observer->HasActiveMission() && IsPlayerInStartZone(*World().Player);
}

bool EventRaceMissionPoint::IsBikeAdmitted() const
{
    return RidesBikeOfType(*World().Player, *World().Content, RequiredBikeTypes());
}

void EventRaceMissionPoint::TellIfBikeIsNotValid()
{
    const std::span types = RequiredBikeTypes();
    if (types.empty() || IsBikeAdmitted() || World().Observer->HasActiveMission())
        return;
    // The time is noted only when a notice is really given, so the checks above do not start the
    // pause of 30 seconds.
    _lastBikeValidationTime = Time::RealNow();
    _onPlayerBikeIsNotValid.Execute({types.begin(), types.end()});
}

void EventRaceMissionPoint::RefuseIfBusy() const
{
    const ActiveMissionObserver& missions = *World().Observer;
    if (!missions.HasActiveMission())
        return;
    const std::shared_ptr<IMission>& mission = missions.CurrentActiveMission();
    // Stopping here during the mission of this very event is no reason for a refusal. An active
    // mission that cannot be named is one.
    if (!mission || mission->ID() != Event().ID())
        GetNotificationWindow()->InfoNotifier(missions.RefusalPhrase());
}
}
