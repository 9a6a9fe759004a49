#pragma once

#include "Client/Missions/PointInCity.h"

namespace Game
{
class EventModel;

/// Where the tournaments of one mechanic are shown in the city. Nobody has to come here: they count anywhere.
class EventTournamentMissionPoint final : public PointInCity<>
{
    GAME_COMPONENT(EventTournamentMissionPoint, Unit)

    CityPointKind Kind() const override { return CityPointKind::Event; }
    const std::string& MechanicName() const { return _mechanicName; }
    Vector3 StartPoint() const { return GetTransform().Position(); }
    /// It is seen while any such handle is kept: several tournaments may share it. It is pale until one of them is
    /// about to start.
    [[nodiscard]] Disposable Show(std::shared_ptr<const EventModel> tournament);

private:
    void ShowPhase();

    std::string _mechanicName;

    std::vector<std::shared_ptr<const EventModel>> _tournaments;
};
}
