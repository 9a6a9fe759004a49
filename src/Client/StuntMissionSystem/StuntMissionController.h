#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Game
{
class Content;
class StuntMissionModel;
class StuntsModel;

/// What a stunt mission reads of the rider.
struct StuntMissionRider
{
    const Game::Content* Content = nullptr;
    Ref<StuntsModel> Jump;
    /// The points of each jump, before its end is told, and of each near miss.
    Observable<int> RespectGained;
    std::function<int()> EquippedBikeId;
};

/// The rules of one running stunt mission, of the city or of a campaign. A jump counts if it begins in the zone; a near
/// miss if the last jump began or ended there. The bike and the stunts that are in demand raise a jump's multiplier.
class StuntMissionController : public std::enable_shared_from_this<StuntMissionController>
{
public:
    /// Make it with `std::make_shared`. It works until the time is up, or it is disposed.
    StuntMissionController(std::shared_ptr<StuntMissionModel> mission, StuntMissionRider rider,
                           std::function<bool()> isPlayerInZone);

    /// The time is up, and the points are final.
    Observable<> OnCompleted() const { return _onCompleted; }
    void Dispose() { _disposables.Clear(); }

private:
    void OnJumpStarted();
    void OnStuntCompleted(const std::string& code) const;
    void OnTimeUp();

    std::shared_ptr<StuntMissionModel> _mission;
    StuntMissionRider _rider;
    std::function<bool()> _isPlayerInZone;
    bool _jumpInZone = false;
    ReactiveCommand<> _onCompleted;
    DisposableGroup _disposables;
};
}
