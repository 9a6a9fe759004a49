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

    /// `Entered(CityPointKind::Garage)`, or `Entered<GaragePoint>(CityPointKind::Garage)` to get the point itself.
    template <class Point = ICityPoint>
    Observable<Ref<Point>> Entered(CityPointKind kind) const
    {
        return OfKind(_entered, kind).Map([](const Ref<ICityPoint>& point) { return point.As<Point>(); });
    }

    template <class Point = ICityPoint>
    Observable<Ref<Point>> Exited(CityPointKind kind) const
    {
        return OfKind(_exited, kind).Map([](const Ref<ICityPoint>& point) { return point.As<Point>(); });
    }

    /// The bike's; zero without one.
    Vector3 Position() const;

private:
    using Points = ReactiveCommand<Ref<ICityPoint>>;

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
