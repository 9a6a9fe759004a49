#pragma once

#include "Client/Missions/IMission.h"
#include "Shared/Events/EventModel.h"

namespace Game
{
/// A tournament, as the frame of the missions sees it.
class EventTournamentMission final : public IMission
{
public:
    static constexpr const char* NotAvailable = "n/a";

    EventTournamentMission(MissionType type, std::shared_ptr<Game::EventModel> event)
        : _type(type), _event(std::move(event))
    {
    }

    Game::EventModel& EventModel() const { return *_event; }
    DisposableGroup& Disposables() { return _disposables; }
    void Dispose() override { _disposables.Clear(); }

    MissionType Type() const override { return _type; }
    std::string ID() const override { return _event->ID(); }
    int Reward() const override { return 0; }
    Vector3 Position() const override { return _event->Position(); }
    Vector3 GpsArrowTargetPosition() const override { return _event->Position(); }
    Observable<> Expired() const override { return _event->Expired(); }
    double TimeLeft() const override { return _event->TimeLeft(); }

    std::string AnalyticsStageCoords() const override { return NotAvailable; }
    std::string AnalyticsStageType() const override { return NotAvailable; }
    std::string AnalyticsStageMode() const override { return NotAvailable; }
    std::string AnalyticsMode() const override { return NotAvailable; }
    std::string AnalyticsDifficulty() const override { return NotAvailable; }
    int AnalyticsBaseTime() const override { return _event->Terms().MissionDuration; }
    int AnalyticsActiveTime() const override { return 0; }

private:
    MissionType _type;
    std::shared_ptr<Game::EventModel> _event;
    DisposableGroup _disposables;
};
}
