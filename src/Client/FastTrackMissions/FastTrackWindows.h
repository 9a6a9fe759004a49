#pragma once

// The windows before and after a fast track.

#include "Client/FastTrackMissions/FastTrackMission.h"
#include "Runtime/Initializable.h"

namespace Game
{
class ActiveMissionObserver;
class FastTrackMissionStartPointContent;
class FastTrackMissionsSystem;
class MoneyViews;
struct MissionOffer;

/// What is told of a track at its start, on the map and during a run.
MissionOffer FastTrackOfferOf(const std::string& code, const FastTrackMissionsSystem& system);

struct FastTrackMissionsTriggerSystemParams
{
    const ClientServices* Client = nullptr;
    Ref<FastTrackMissionsSystem> System;
    std::vector<Ref<FastTrackMissionStartPointContent>> Roots;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
};

/// Offers a fast track to a rider who stops at its start, or says why not.
class FastTrackMissionsTriggerSystem final : public Initializable<FastTrackMissionsTriggerSystemParams>
{
    INITIALIZABLE(FastTrackMissionsTriggerSystem, FastTrackMissionsTriggerSystemParams)

private:
    void Init() override;
    void OnFastTrackMissionAreaEntered(const FastTrackMissionStartPointContent& startPoint);

    DisposableSlot _answer;
};

struct FastTrackMissionsRewardSystemParams
{
    const ClientServices* Client = nullptr;
    Ref<FastTrackMissionsSystem> System;
    Ref<Game::MoneyViews> MoneyViews;
};

/// Claims a better run as soon as it has ended, and tells the player of any end that they have not chosen.
class FastTrackMissionsRewardSystem final : public Initializable<FastTrackMissionsRewardSystemParams>
{
    INITIALIZABLE(FastTrackMissionsRewardSystem, FastTrackMissionsRewardSystemParams)

private:
    void Init() override;
    void OnMissionFinished(const FastTrackResult& result);
};
}
