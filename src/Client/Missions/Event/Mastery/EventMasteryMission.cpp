/*
 * Scores the own rider's jumps during a mastery event. Bonuses are written into the jump model
 * while the jump is still open, so they come back as part of the points that the stunts system
 * reports. Gain then adds these to the score, reports it and tells listeners. All subscriptions
 * sit in _scoring, so clearing that group stops points and bonuses together.
 */
#include "Client/Missions/Event/Mastery/EventMasteryMission.h"

#include "Client/Missions/Event/EventStartPoint.h"
#include "Client/Stunts/StuntsModel.h"
#include "Client/Stunts/StuntsSystem.h"
#include "Engine/Reactive/Streams.h"
#include "WebContent/Content.h"

namespace Game
{
EventMasteryMission::EventMasteryMission(const EventWorld& world, std::shared_ptr<EventModel> event,
                                         Ref<StuntsSystem> stunts, Ref<StuntsModel> jump)
    : EventSession(world, MissionType::EventMastery, std::move(event)), _stunts(stunts), _jump(jump)
{
}

void EventMasteryMission::Dispose()
{
    // Scoring stops before the base is taken down, also when the mission ends early.
    OnFinished();
    EventSession::Dispose();
}

void EventMasteryMission::OnStarted()
{
    _data = Event()->GeneratedData().value_or(GeneratedMissionInfoData());
    // A jump already in the air at this moment has sent its start before, so the flag stays false
    // and its points do not count.
    _jump->JumpStarted().Subscribe([this] { _isInJump = true; }).AddTo(_scoring);
    _jump->JumpEnded().Subscribe([this] { _isInJump = false; }).AddTo(_scoring);
    _jump->BikeGrounded().Subscribe([this] { MissionBonusBike(); }).AddTo(_scoring);
    // Not by the current stunt: at its end that is already the next, if its button is down by then.
    _jump->StuntCompleted().Subscribe([this](const std::string& stunt) { AddCategoryBonus(stunt); }).AddTo(_scoring);
    _stunts->RespectStuntGained().Subscribe([this](const StuntsResult& jump) { Gain(jump.Points); }).AddTo(_scoring);
    _stunts->RespectDangerousGained()
        .Subscribe([this](const DangerousResult& nearMiss) { Gain(nearMiss.RewardRank->PointsReward); })
        .AddTo(_scoring);
}

void EventMasteryMission::Gain(int points)
{
    // Points count only inside a jump, near misses included. The total of a jump must therefore
    // arrive before JumpEnded.
    if (!_isInJump || points == 0)
        return;
    SetOwnScore(OwnScore() + points);
    ReportScore(OwnScore());
    _onRespectGained.Execute(points);
}

void EventMasteryMission::AddCategoryBonus(const std::string& stunt) const
{
    const WebContent::Stunts* record = _world.Content->Stunts.Find(stunt);
    if (!record || record->Category.empty())
        return;
    // A stunt earns the multiplier once, even if both drawn categories are its own.
    if (record->Category == _data.StuntCategory || record->Category == _data.StuntCategory2)
        _jump->AddMultiplier(static_cast<float>(Event()->SettingsMasteryEvent().BikeStuntCategoryBonus));
}

/// The landing is told before the jump is totalled, so the bonus is part of its points.
void EventMasteryMission::MissionBonusBike() const
{
    // A landing without a finished stunt gets no bike bonus.
    if (!_jump->FinishedStunts().empty() && RidesBikeOfType(*_world.Player, *_world.Content, {&_data.BikeType, 1}))
        _jump->AddPoints(Event()->SettingsMasteryEvent().BikeTypeBonus);
}
}
