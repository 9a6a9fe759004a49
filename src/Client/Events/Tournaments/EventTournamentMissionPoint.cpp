/*
 * Shows one point in the city for all tournaments that share it. The first handle from `Show`
 * switches the point on and the end of the last switches it off; in between, the list of
 * tournaments decides the colour.
 */
#include "Client/Events/Tournaments/EventTournamentMissionPoint.h"

#include "Client/Events/Views/EventNotices.h"
#include "Shared/Events/EventModel.h"

namespace Game
{
DESCRIBE_TYPE(EventTournamentMissionPoint, PointInCityBase, FIELD(_mechanicName));

Disposable EventTournamentMissionPoint::Show(std::shared_ptr<const EventModel> tournament)
{
    _tournaments.push_back(tournament);
    if (_tournaments.size() == 1)
    {
        GetSceneObject().SetActive(true);
        Init({});
        // The front is looked up at each stop, so it is a tournament still shown even if the first
        // one has gone.
        OnBikeStopped().Subscribe([this] { TellThatItCountsAnywhere(*_tournaments.front()); }).AddTo(Disposables());
    }
    Disposable following = tournament->State().Subscribe([this] { ShowPhase(); }).AddTo(Disposables());
    // The handle may outlive the point, hence the test of `self`.
    return Disposable::FromAction([self = Ref(this), tournament, following]() mutable {
        following.Dispose();
        if (!self)
            return;
        std::erase(self->_tournaments, tournament);
        // The one that left may have been the only one due, so the colour is worked out again.
        if (!self->_tournaments.empty())
            return self->ShowPhase();
        self->Dispose();
        self->GetSceneObject().SetActive(false);
    });
}

void EventTournamentMissionPoint::ShowPhase()
{
    const auto isDue = [](const auto& tournament) { return tournament->State().Value() >= EventStates::Pending; };
    SetColor(std::ranges::any_of(_tournaments, isDue) ? PointColor::Pink : PointColor::Pale);
    UpdateVisual();
}
}
