#pragma once

#include "Client/Missions/Event/EventSession.h"

namespace Game
{
/// A tournament counts anywhere, so reports name no place for it.
class EventTournamentMission final : public EventSession
{
public:
    using EventSession::EventSession;

    std::string AnalyticsStageCoords() const override { return NotAvailable; }
};
}
