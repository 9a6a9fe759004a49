#pragma once

#include "Client/Missions/Delivery/IDeliveryMission.h"
#include "Client/Missions/Event/EventSession.h"

#include <map>

namespace Game
{
class CargoSystem;
class EventMassDeliveryCheckPointsRoute;

namespace WebContent
{
struct SettingsDeliveryEvent;
}

/// A delivery that all riders of the room work on. It turns the own rider's deliveries into points, and adds up those
/// of all.
class EventMassDeliveryMission final : public EventSession, public IDeliveryMission
{
public:
    EventMassDeliveryMission(const EventWorld& world, std::shared_ptr<EventModel> event, Ref<CargoSystem> cargo,
                             Ref<EventMassDeliveryCheckPointsRoute> route);

    /// Loads the bike and lights the first stops. From now on deliveries count, until the mission ends.
    void OnStarted();

    const EventMassDeliveryCheckPointsRoute& CheckPointsRoute() const { return *_route; }
    /// The points of each gain, after `OwnScore` has grown by them.
    Observable<int> OnLocalPlayerCheckPointPassed() const { return _onLocalPlayerCheckPointPassed; }
    /// The sum as the server counts: the best score of each rider, also of those who have left or begun anew.
    int AllPlayersScores();

    Vector3 GpsArrowTargetPosition() const override;
    DeliveryMissionPackageTypes PackageType() const override;
    CargoDamageModifiers CargoDamageModifier() const override { return CargoDamageModifiers::Fragile; }
    CargoDamageModifiers CargoLongStayDamageModifier() const override { return CargoDamageModifiers::LongStayFragile; }

private:
    void TakeLoad();
    void Gain(int points);
    bool IsBonusBike() const;
    const WebContent::SettingsDeliveryEvent& Settings() const { return Event()->SettingsDeliveryEvent(); }

    const Ref<CargoSystem> _cargo;
    const Ref<EventMassDeliveryCheckPointsRoute> _route;
    GeneratedMissionInfoData _data;
    /// Keyed by the riders' user ids.
    std::map<std::string, int> _bestScores;
    DisposableSlot _load;
    ReactiveCommand<int> _onLocalPlayerCheckPointPassed;
};

/// What a delivery earns with a cargo of that health, in percent; 0 if it is too damaged.
int DeliveryScore(const WebContent::SettingsDeliveryEvent& settings, float cargoHealth);
/// The next step of the common bonus, or the last one.
int CoopTarget(const WebContent::SettingsDeliveryEvent& settings, int allPlayersScores);
}
