#pragma once

#include "Client/DistrictGoal/DistrictGoalSystem.h"
#include "Engine/Base/Color.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Scene/Asset.h"

namespace Game
{
class LocalizationSystem;

/// How a kind of goal is shown.
struct GoalData
{
    RECORD(GoalData)

    Ref<Sprite> Icon;
    Color IconColor{0, 0, 0, 0};
    Color BackgroundColor{0, 0, 0, 0};
};

class DistrictGoalPreset final : public Asset
{
    OBJECT_TYPE(DistrictGoalPreset)

    GoalData Of(DistrictGoalType type, bool isForLikes) const;

private:
    OrderedMap<DistrictGoalType, GoalData> _goals;
    /// What an `earnMoney` goal shows that asks for likes.
    GoalData _likeData;
};

/// What a row shows of a goal, beside its progress.
struct GoalInfoData
{
    int Id = 0;
    int DistrictId = 0;
    std::string Description;
    GoalData Look;
};

/// Describes district goals in the present language.
class DistrictGoalFactory
{
public:
    /// All must outlive it.
    DistrictGoalFactory(const Content& content, const LocalizationSystem& phrases, const DistrictGoalPreset& preset);

    /// An empty record for a kind that is unknown.
    GoalInfoData GetInfoForGoal(const WebContent::Goals& goal) const;

private:
    std::string GetGoalDescription(const WebContent::Goals& goal) const;

    const Content& _content;
    const LocalizationSystem& _phrases;
    const DistrictGoalPreset& _preset;
};
}
