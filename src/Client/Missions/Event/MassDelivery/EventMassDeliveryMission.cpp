/*
 * Turns what happens on the route and to the cargo into the own rider's score, and keeps a running
 * total for the whole room. The route's events drive it: each stop earns points by cargo health,
 * while finishing a load and fetching the next earn a fixed bonus. Both kinds go through Gain,
 * which applies the bike bonus, stores the score, reports it and then tells listeners. The two
 * free functions at the end look up steps in the event's settings and do not depend on the order
 * of the steps, save for the last one as fallback.
 */
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryMission.h"

#include "Client/Missions/Delivery/Cargo/CargoSystem.h"
#include "Client/Missions/Event/EventStartPoint.h"
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryCheckPointsRoute.h"
#include "WebContent/Content.h"

#include <limits>

namespace Game
{
EventMassDeliveryMission::EventMassDeliveryMission(const EventWorld& world, std::shared_ptr<EventModel> event,
                                                   Ref<CargoSystem> cargo, Ref<EventMassDeliveryCheckPointsRoute> route)
    : EventSession(world, MissionType::EventMassDelivery, std::move(event)), _cargo(cargo), _route(route)
{
}

void EventMassDeliveryMission::OnStarted()
{
    // This has to be set before TakeLoad, since PackageType reads the cargo from it.
    _data = Event()->GeneratedData().value_or(GeneratedMissionInfoData());
    // At the last stop the route fires CompleteAnyDelivery before CompleteAllDelivery, so the
    // health is read before finishLoad clears the load.
    const auto deliver = [this] { Gain(DeliveryScore(Settings(), _cargo->CargoCurrentHealthPercent())); };
    const auto finishLoad = [this] {
        _load.Clear();
        Gain(Settings().PackBonusScore);
    };
    const auto beginLoad = [this] {
        TakeLoad();
        Gain(Settings().PackBonusScore);
    };
    _route->CompleteAnyDelivery().Subscribe(deliver).AddTo(Disposables());
    _route->CompleteAllDelivery().Subscribe(finishLoad).AddTo(Disposables());
    _route->StartDeliveryPointPassed().Subscribe(beginLoad).AddTo(Disposables());
    // A destroyed load lights the start without CompleteAllDelivery, so it earns no bonus for
    // finishing.
    _cargo->CargoDestroyed().Subscribe([this] { _route->RestartDeliveryStartPoint(); }).AddTo(Disposables());

    Disposable::FromAction([this] { _load.Clear(); }).AddTo(Disposables());
    // The first load is taken here because the route lights its first stops without reporting a
    // pass over the start. It therefore earns no bonus for fetching.
    TakeLoad();
    _route->Init({Settings().AmountDeliveryActivePoints, static_cast<float>(Settings().MinDistanceToPoints)})
        .AddTo(Disposables());
}

void EventMassDeliveryMission::TakeLoad()
{
    // A cargo name that matches no known type loads nothing.
    if (PackageType() != DeliveryMissionPackageTypes::Unknown)
        _load = _cargo->ResetCargo(*this);
}

void EventMassDeliveryMission::Gain(int points)
{
    // The bonus is a factor on every gain: 10 points with a factor of 1.5 become 15. Gains that
    // come to 0 are neither reported nor announced.
    const int gained = IsBonusBike() ? Math::RoundToInt(Settings().BikeTypeBonus * static_cast<float>(points)) : points;
    if (gained == 0)
        return;
    SetOwnScore(OwnScore() + gained);
    ReportScore(OwnScore());
    _onLocalPlayerCheckPointPassed.Execute(gained);
}

bool EventMassDeliveryMission::IsBonusBike() const
{
    return RidesBikeOfType(*_world.Player, *_world.Content, {&_data.BikeType, 1});
}

int EventMassDeliveryMission::AllPlayersScores()
{
    // A new rider begins at 0, and a lower score never replaces a higher one: 50 followed by 20
    // stays 50. The best scores live in this object, so each call can only raise them.
    for (const Standing& rider : Standings())
        _bestScores[rider.UserId] = std::max(_bestScores[rider.UserId], rider.Score);
    int64_t total = 0; // the others may claim any score
    for (const auto& [userId, score] : _bestScores)
        total += score;
    return static_cast<int>(std::min<int64_t>(total, std::numeric_limits<int>::max()));
}

Vector3 EventMassDeliveryMission::GpsArrowTargetPosition() const
{
    const auto lit = _route->CurrentActiveCheckPoints();
    // With several stops lit, the arrow takes the last in the route's order, not the nearest. With
    // none lit it points to the mission's own position.
    return lit.empty() ? Position() : lit.back()->Position();
}

DeliveryMissionPackageTypes EventMassDeliveryMission::PackageType() const
{
    using enum DeliveryMissionPackageTypes;
    for (const auto type : {Food, Documents, Special})
        if (_data.Cargo == EnumText(type))
            return type;
    return Unknown;
}

int DeliveryScore(const WebContent::SettingsDeliveryEvent& settings, float cargoHealth)
{
    const WebContent::SettingsDeliveryEvent::DurabilityScoresStruct* best = nullptr;
    // The highest step that the health still reaches wins. With steps of 50 for 10 points and 80
    // for 20, a health of 80 earns 20, 79 earns 10 and 49 earns nothing.
    for (const auto& step : settings.DurabilityScores)
        if (static_cast<float>(step.Durability) <= cargoHealth && (!best || step.Durability > best->Durability))
            best = &step;
    return best ? best->Score : 0;
}

int CoopTarget(const WebContent::SettingsDeliveryEvent& settings, int allPlayersScores)
{
    // Without steps the target equals the total.
    if (settings.CoopBonus.empty())
        return allPlayersScores;
    int target = settings.CoopBonus.back().Amount;
    bool isAhead = false;
    // Finds the lowest step above the total. With steps 100, 200 and 300, a total of 100 gives
    // 200, as a step that is just reached no longer counts, and 350 falls back to 300. The flag
    // lets the first step found replace that fallback whatever its size.
    for (const auto& step : settings.CoopBonus)
        if (step.Amount > allPlayersScores && (!isAhead || step.Amount < target))
        {
            target = step.Amount;
            isAhead = true;
        }
    return target;
}
}
