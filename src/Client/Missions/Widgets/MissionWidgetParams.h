#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"
#include "Shared/User/RewardMoney.h"

#include <functional>
#include <optional>
#include <variant>

namespace Engine
{
class Sprite;
}

namespace Game
{
struct DurationWidgetParams
{
    /// Seconds. Without a limit, 0, the widget is not shown.
    int Duration = 0;
};

struct CargoDifficultyWidgetParams
{
    Ref<Sprite> Icon;
    /// None for cargo that is not fragile.
    std::optional<Color> BackColor;
    /// A phrase key.
    std::string FragilityCode;
};

struct EndPointsWidgetParams
{
    int CountEndPoints = 0;
};

struct MechanismInfoViewParams
{
    /// For an id that the game data lacks, as that of "no side task", the widget is not shown.
    int MechanismId = 0;
};

struct CarefulTargetWidgetParams
{
};

/// Whom to follow.
struct FollowTargetWidgetParams
{
    /// The address of a sprite.
    std::string Icon;
};

/// What a mission pays on top. It stands with the rewards.
struct BonusRewardWidgetParams
{
    RewardMoney Money;
    /// A phrase key.
    std::string CaptionCode = "quest_fact_bonus";
};

/// What else it pays, such as for each checkpoint. It stands with the facts.
struct BonusRewardSimpleWidgetParams
{
    RewardMoney Money;
    /// A phrase key.
    std::string CaptionCode = "quest_controlpoints_pointsbonus";
};

struct BikeTypeWidgetParams
{
    /// Shown as it is; asked again at every change of language.
    std::function<std::string()> BikeType;
    /// A phrase key.
    std::string DescriptionCode;
};

struct StuntTypeWidgetParams
{
    /// The code of a stunt category.
    std::string StuntType;
};

struct StuntPointsWidgetParams
{
    /// Without fewer the mission is lost.
    int Points = 0;
};

struct FastTrackDepthWidgetParams
{
    /// Checkpoints of the best run so far, and of a whole one.
    int Reached = 0;
    int Depth = 0;
};

struct BikeTitleWidgetParams
{
    std::string BikeTitle;
};

/// The bike that is to be delivered.
struct BikeDeliveryMissionWidgetParams
{
    int BikeId = 0;
};

struct BikeDeliveryMissionCheckPointsWidgetParams
{
    int CheckPoints = 0;
};

/// One fact about a mission on offer.
using MissionWindowWidget =
    std::variant<DurationWidgetParams, CargoDifficultyWidgetParams, EndPointsWidgetParams, MechanismInfoViewParams,
                 CarefulTargetWidgetParams, FollowTargetWidgetParams, BonusRewardWidgetParams,
                 BonusRewardSimpleWidgetParams, BikeTypeWidgetParams, StuntTypeWidgetParams, StuntPointsWidgetParams,
                 FastTrackDepthWidgetParams, BikeTitleWidgetParams, BikeDeliveryMissionWidgetParams,
                 BikeDeliveryMissionCheckPointsWidgetParams>;
}
