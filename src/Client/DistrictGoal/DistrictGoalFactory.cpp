/*
 * Turns a goal's record into what a row shows: its ids, a description in the present language and
 * a look from the preset. The kind of goal picks the look, except that earning likes has one of
 * its own.
 */
#include "Client/DistrictGoal/DistrictGoalFactory.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Base/Text.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE(GoalData, FIELD(Icon), FIELD(IconColor), FIELD(BackgroundColor));
DESCRIBE_TYPE(DistrictGoalPreset, Asset, FIELD(_goals), FIELD(_likeData));

GoalData DistrictGoalPreset::Of(DistrictGoalType type, bool isForLikes) const
{
    const GoalData* look = isForLikes ? &_likeData : _goals.Find(type);
    // A type without an entry gets the default look: no icon, and colours with zero alpha.
    return look ? *look : GoalData();
}

DistrictGoalFactory::DistrictGoalFactory(const Content& content, const LocalizationSystem& phrases,
                                         const DistrictGoalPreset& preset)
    : _content(content), _phrases(phrases), _preset(preset)
{
}

GoalInfoData DistrictGoalFactory::GetInfoForGoal(const WebContent::Goals& goal) const
{
    const auto type = ParseEnum<DistrictGoalType>(goal.Kind);
    // A kind that is not in the enum ends here, with both ids 0 and the description empty.
    if (!type)
        return {};
    const bool isForLikes = type == DistrictGoalType::earnMoney && goal.MoneyType == _content.UiSettings->LikeMoneyCode;
    return {goal.Id, goal.DistrictId, GetGoalDescription(goal), _preset.Of(*type, isForLikes)};
}

std::string DistrictGoalFactory::GetGoalDescription(const WebContent::Goals& goal) const
{
    std::string text;
    if (!goal.DescriptionPhrase.empty())
        text = _phrases.TextOf(goal.DescriptionPhrase);
    text = Text::Replace(text, "{X}", AmountText(goal.X));
    text = Text::Replace(text, "{Y}", AmountText(goal.Y));
    // The bike's title follows the phrase and takes no placeholder in it. If the bike is not
    // found, the text stays as it is.
    if (goal.Kind == EnumText(DistrictGoalType::buyBike))
        if (const WebContent::Bikes* bike = _content.Bikes.Find(goal.Bike))
            text += " " + std::string(bike->Title);
    return text;
}
}
