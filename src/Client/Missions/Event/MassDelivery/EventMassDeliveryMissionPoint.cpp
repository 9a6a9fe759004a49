/*
 * Runs the gathering point of a mass delivery: it shows the countdown and the favoured bike, hides
 * while its own event is being played, and asks to register a rider who is in the zone. The
 * mission observer decides most of this, as it tells whether the player is free, busy elsewhere or
 * already in this event.
 */
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMissionPoint.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryCheckPointsRoute.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Engine/Base/Format.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(EventMassDeliveryMissionPoint, EventStartPoint, FIELD(_route), FIELD(_typeRequiredText), FIELD(_timer));

void EventMassDeliveryMissionPoint::Init()
{
    EventStartPoint::Init();
    // The callback holds the event itself, so the timer can work out the countdown afresh whenever
    // it asks.
    _timer->Init({[event = InputParams().EventData] { return CountdownOf(*event); }}).AddTo(Disposables());
    ShowBonus();

    // Who takes part sees the route's own start in its place.
    World()
        .Observer->HasActiveMissionReactive()
        .Subscribe([this] { SetSeen(Event().IsAvailable() && !IsPlayed()); })
        .AddTo(Disposables());
    // Only a rider who is busy with another mission gets the refusal; stopping here during this
    // event stays silent.
    OnBikeStopped()
        .Filter([this] { return World().Observer->CurrentActiveMission() && !IsPlayed(); })
        .Subscribe([this] { GetNotificationWindow()->InfoNotifier(World().Observer->RefusalPhrase()); })
        .AddTo(Disposables());
}

void EventMassDeliveryMissionPoint::OnTick()
{
    // Checked on each tick, so a rider who was in the zone before joining opened is still picked
    // up.
    if (CanBeJoined() && !World().Observer->HasActiveMission() && IsPlayerInStartZone(*World().Player))
        AskToRegister();
}

bool EventMassDeliveryMissionPoint::IsPlayed() const
{
    // There may be no current mission, so that is tested before the ids are compared.
    const std::shared_ptr<IMission>& mission = World().Observer->CurrentActiveMission();
    return mission && mission->ID() == Event().ID();
}

void EventMassDeliveryMissionPoint::ShowBonus()
{
    // The factor is appended to the localized bike type: 1.5 gives " x1.5".
    const auto factor = [factor = Event().SettingsDeliveryEvent().BikeTypeBonus] { return Format(" x{0}", factor); };
    const std::string type = Event().GeneratedData() ? Event().GeneratedData()->BikeType : std::string();
    TextLabelExtensions::Localize(_typeRequiredText, World().Content, type, LocalizationPostfixFormatter{factor})
        .AddTo(Disposables());
}
}
