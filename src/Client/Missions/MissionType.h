#pragma once

#include "Engine/Base/EnumDesc.h"

namespace Game
{
/// Each is run by a system of its own. A campaign's mission reports the kind that it reuses; only the campaign's
/// systems report the last three.
enum class MissionType
{
    Delivery = 0,
    Follow = 1,
    Stunt = 2,
    EventMastery = 3,
    FastTrack = 4,
    EventRaceCity = 5,
    EventMassDelivery = 6,
    EventRaceTrack = 7,
    BikeDelivery = 8,
    EventDistance = 9,
    EventDistanceAtSpeed = 10,
    EventDistanceNoCrash = 11,
    CampaignDelivery = 100,
    CampaignFollow = 101,
    CampaignStunt = 102,
};
DESCRIBE_ENUM(MissionType, Delivery, Follow, Stunt, EventMastery, FastTrack, EventRaceCity, EventMassDelivery,
              EventRaceTrack, BikeDelivery, EventDistance, EventDistanceAtSpeed, EventDistanceNoCrash, CampaignDelivery,
              CampaignFollow, CampaignStunt)
}
