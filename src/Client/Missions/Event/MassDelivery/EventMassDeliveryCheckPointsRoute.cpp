/*
 * Keeps a changing set of lit points for one delivery area and turns passes over them into load
 * events. Each pass over a lit stop puts that stop out; after the last one the start is lit, and
 * passing it draws a new random set of stops. The methods that begin a phase choose a set of
 * points and hand it to Light, which brings the whole area into line with it.
 */
#include "Client/Missions/Event/MassDelivery/EventMassDeliveryCheckPointsRoute.h"

#include "Engine/Base/Random.h"

namespace Game
{
DESCRIBE_TYPE(EventMassDeliveryCheckPointsRoute, Component, FIELD(_startPoint));

void EventMassDeliveryCheckPointsRoute::Init()
{
    _points = {_startPoint};
    _startPoint->Passed().Subscribe([this] { PassStart(); }).AddTo(Disposables());
    // Unlit points have their scene objects switched off, so a search without the inactive ones
    // would miss them.
    for (const Ref<EventMassDeliveryPoint>& stop :
         GetSceneObject().FindAllBelow<EventMassDeliveryPoint>(Inactive::Include))
    {
        // The start may lie below this object too; it is already in the list and must not count as
        // a stop.
        if (stop == _startPoint)
            continue;
        _points.push_back(stop);
        stop->Passed().Subscribe([this, stop] { PassStop(*stop); }).AddTo(Disposables());
    }
    AtDispose([this] { Light({}); });
    // The first load needs no pass over the start, so _startDeliveryPointPassed does not fire for
    // it.
    ActivateDeliveryPoints();
}

EventMassDeliveryCheckPointsRoute::Points EventMassDeliveryCheckPointsRoute::CurrentActiveCheckPoints() const
{
    Points lit;
    std::ranges::copy_if(_points, std::back_inserter(lit), [](const auto& point) { return point->IsActive().Value(); });
    return lit;
}

void EventMassDeliveryCheckPointsRoute::ActivateDeliveryPoints()
{
    Points stops;
    std::ranges::copy_if(_points, std::back_inserter(stops), [this](const Ref<EventMassDeliveryPoint>& point) {
        return point != _startPoint && IsPointInValidDistance(point->Position());
    });
    Random::Shared().Shuffle(stops);
    // Cutting a shuffled list gives a random choice without repeats. With 3 stops far enough away
    // and an amount of 5, all 3 are lit.
    stops.resize(std::min<size_t>(stops.size(), InputParams().ActiveDeliveryPointsAmount));
    Light(stops);
}

void EventMassDeliveryCheckPointsRoute::PassStart()
{
    // The start is never among the chosen stops, so this also puts it out.
    ActivateDeliveryPoints();
    _startDeliveryPointPassed.Execute();
}

void EventMassDeliveryCheckPointsRoute::PassStop(EventMassDeliveryPoint& stop)
{
    // The stop goes out before the lit ones are counted. With two lit, the first pass ends in
    // _changed; the second finds none left, lights the start and then reports the whole load.
    // Light fires _changed itself, so that path does not fire it again.
    stop.Deactivate();
    _completeAnyDelivery.Execute();
    if (!CurrentActiveCheckPoints().empty())
        return _changed.Execute();
    RestartDeliveryStartPoint();
    _completeAllDelivery.Execute();
}

void EventMassDeliveryCheckPointsRoute::RestartDeliveryStartPoint()
{
    Light({_startPoint});
}

void EventMassDeliveryCheckPointsRoute::Light(const Points& points)
{
    for (const Ref<EventMassDeliveryPoint>& point : _points)
    {
        const bool isLit = std::ranges::count(points, point) > 0;
        // A point that is lit already is left as it is, not initialised a second time.
        if (isLit && !point->IsActive().Value())
            point->Activate();
        else if (!isLit)
            point->Deactivate();
    }
    _changed.Execute();
}

bool EventMassDeliveryCheckPointsRoute::IsPointInValidDistance(Vector3 position) const
{
    // The limit itself counts as far enough: with a minimum of 200, a stop at exactly 200 is kept.
    return Distance(_startPoint->Position(), position) >= InputParams().DeliveryPointMinDistance;
}
}
