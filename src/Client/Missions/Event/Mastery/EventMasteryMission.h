#pragma once

#include "Client/Missions/Event/EventSession.h"

namespace Game
{
class StuntsModel;
class StuntsSystem;

/// A contest for stunt points. It counts the own rider's jumps, with the bonuses that the server has drawn.
class EventMasteryMission final : public EventSession
{
public:
    EventMasteryMission(const EventWorld& world, std::shared_ptr<EventModel> event, Ref<StuntsSystem> stunts,
                        Ref<StuntsModel> jump);

    /// Jumps that begin from now on count.
    void OnStarted();
    /// No jump counts any more, or gets a bonus.
    void OnFinished() { _scoring.Clear(); }
    void Dispose() override;

    /// The points of each gain, after `OwnScore` has grown by them.
    Observable<int> OnRespectGained() const { return _onRespectGained; }

private:
    void Gain(int points);
    void AddCategoryBonus(const std::string& stunt) const;
    void MissionBonusBike() const;

    const Ref<StuntsSystem> _stunts;
    const Ref<StuntsModel> _jump;
    GeneratedMissionInfoData _data;
    bool _isInJump = false;
    ReactiveCommand<int> _onRespectGained;
    DisposableGroup _scoring;
};
}
