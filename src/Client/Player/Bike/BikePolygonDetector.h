#pragma once

#include "Client/Player/Bike/BikeStopDetector.h"
#include "Runtime/Initializable.h"

namespace Game
{
class IPlayer;

struct BikePolygonDetectorParams
{
    /// The corners in the world, at least one.
    std::vector<Vector3> Points;
    Ref<IPlayer> Player;
    /// Seconds between two looks; the first comes after one of them.
    float UpdateInterval = 1;
};

/// A zone that is an outline on the ground, from a metre below it to high above. A player who is not ready is outside.
class BikePolygonDetector : public Initializable<BikePolygonDetectorParams>
{
    INITIALIZABLE(BikePolygonDetector, BikePolygonDetectorParams)

    bool IsInside() const { return _isInside; }
    Observable<> OnBikeEnter() const { return _crossed.When(true).AsUnit(); }
    Observable<> OnBikeExit() const { return _crossed.When(false).AsUnit(); }

protected:
    void Init() override;

private:
    void Check();

    float _minY = 0;
    float _maxY = 0;
    bool _isInside = false;
    ReactiveCommand<bool> _crossed;
};

/// An outline that also tells when the bike stops inside.
class BikePolygonTracker final : public BikePolygonDetector
{
    INITIALIZABLE(BikePolygonTracker, BikePolygonDetectorParams)

    /// Fires at once for a bike that stands when it is found inside.
    Observable<> OnBikeStop() const { return _stop.Stopped().AsUnit(); }

protected:
    void Init() override;

private:
    BikeStopWatch _stop;
};
}
