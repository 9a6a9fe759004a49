#pragma once

#include "Client/Missions/ICityPoint.h"
#include "Engine/Base/Vector3.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Engine
{
class Collider;
}

namespace Game
{
class IPlayer;
class PlayerBike;

/// Tells which points of the city the player's bike enters and leaves, crashed or not, and goes on with the next bike.
/// A point that is hidden under the bike, and a bike that is put away, raise no exit.
class PlayerMissionPointsInteractor final : public Object
{
public:
    explicit PlayerMissionPointsInteractor(Ref<IPlayer> player);

    /// `Entered(CityPointKind::Garage)`, or `Entered<GaragePoint>(CityPointKind::Garage)` for those of one class.
    template <class Point = ICityPoint>
    Observable<Ref<Point>> Entered(CityPointKind kind) const
    {
        return OfClass<Point>(OfKind(_entered, kind));
    }

    template <class Point = ICityPoint>
    Observable<Ref<Point>> Exited(CityPointKind kind) const
    {
        return OfClass<Point>(OfKind(_exited, kind));
    }

    /// The bike's; zero without one.
    Vector3 Position() const;

private:
    using Points = ReactiveCommand<Ref<ICityPoint>>;

    template <class Point>
    static Observable<Ref<Point>> OfClass(const Observable<Ref<ICityPoint>>& points)
    {
        return points.Map([](const Ref<ICityPoint>& point) { return point.As<Point>(); })
            .Filter([](const Ref<Point>& point) { return static_cast<bool>(point); });
    }

    static Observable<Ref<ICityPoint>> OfKind(const Points& points, CityPointKind kind);
    static void Report(const Ref<Collider>& trigger, Points& points);
    void Watch(const Ref<PlayerBike>& bike);

    Ref<IPlayer> _player;
    Points _entered;
    Points _exited;
    DisposableGroup _bikeDisposables;
    DisposableGroup _disposables;
};
}
