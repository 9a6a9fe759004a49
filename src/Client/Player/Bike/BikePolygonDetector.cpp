/*
 * Polls at a fixed interval whether a ready player is within an outline, and fires only when the
 * answer changes. The tracker feeds these crossings into its stop watch, which from then on
 * follows the bike's movement itself until the exit or disposal.
 */
#include "Client/Player/Bike/BikePolygonDetector.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Zones/ZeltGeometryUtils.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
namespace
{
// Metres that the zone reaches below its lowest corner, and above its highest.
constexpr float Depth = 1;
constexpr float Height = 100;
}

void BikePolygonDetector::Init()
{
    // Starting as outside makes the first check fire an entry for a player who is already in the
    // zone.
    _isInside = false;
    ZeltGeometryUtils::CalculateMinMaxYForPoints(InputParams().Points, _minY, _maxY);
    Streams::Interval(InputParams().UpdateInterval).Subscribe([this] { Check(); }).AddTo(Disposables());
}

void BikePolygonDetector::Check()
{
    const Ref<IPlayer> player = InputParams().Player;
    const bool isInside =
        player && player->CheckIsReady() &&
        ZeltGeometryUtils::ContainsPoint(InputParams().Points, player->WorldPosition(), _minY, _maxY, -Depth, Height);
    if (std::exchange(_isInside, isInside) != isInside)
        _crossed.Execute(isInside);
}

void BikePolygonTracker::Init()
{
    BikePolygonDetector::Init();
    OnBikeEnter().Subscribe([this] { _stop.Enter(*InputParams().Player->Bike().Value()); }).AddTo(Disposables());
    OnBikeExit().Subscribe([this] { _stop.Leave(); }).AddTo(Disposables());
    AtDispose([this] { _stop.Leave(); });
}
}
