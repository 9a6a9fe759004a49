#pragma once

// What a delivery pays, in the city and in a campaign alike.

namespace Game
{
class Content;
struct DeliveryTerms;

namespace WebContent
{
struct MissionGeneratorSettings;
}

/// What a delivery pays, in soft money.
struct DeliveryReward
{
    int Base = 0;
    int Time = 0;
    /// The server works this out again from the side task's progress.
    int Mechanism = 0;
};
}

namespace Game::DeliveryRewards
{
/// What an offer promises, which is what an unharmed cargo earns.
int GetOfferedReward(int reward, float rate);
/// The reward before bonuses: less for a cargo that arrives damaged. `cargoHealth` is 0..100.
int GetMissionBaseReward(const WebContent::MissionGeneratorSettings& settings, const DeliveryTerms& terms,
                         float cargoHealth);
/// Goes by the share of the time limit that is left after so many seconds; 0 without a limit.
int GetMissionTimeReward(const WebContent::MissionGeneratorSettings& settings, const DeliveryTerms& terms,
                         double secondsTaken);
/// What an early arrival and a side task that is done in full add.
int GetMostBonus(const Content& content, const DeliveryTerms& terms);
}
