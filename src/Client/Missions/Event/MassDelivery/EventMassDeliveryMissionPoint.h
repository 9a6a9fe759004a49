#pragma once

#include "Client/Missions/Event/EventStartPoint.h"

namespace Engine
{
class Label;
}

namespace Game
{
class DataRelatedTimer;
class EventMassDeliveryCheckPointsRoute;

/// Where the riders of a mass delivery gather, "templates/events/DeliveryStart". It enlists who stands in its zone from
/// two seconds before the start on.
class EventMassDeliveryMissionPoint final : public EventStartPoint
{
    GAME_COMPONENT(EventMassDeliveryMissionPoint, EventStartPointParams)

    Ref<EventMassDeliveryCheckPointsRoute> Route() const { return _route; }

private:
    void Init() override;
    void OnTick() override;
    /// Whether the player takes part in it.
    bool IsPlayed() const;
    void ShowBonus();

    Ref<EventMassDeliveryCheckPointsRoute> _route;
    /// The type of bike that earns a bonus.
    Ref<Label> _typeRequiredText;
    Ref<DataRelatedTimer> _timer;
};
}
