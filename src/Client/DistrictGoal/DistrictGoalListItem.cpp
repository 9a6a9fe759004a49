/*
 * Fills one cell with a goal's look, description and progress. A list cell starts at `Init`, which
 * reads the progress from the player's state, while the riding display calls `Show` directly with
 * the figures it was told. Both end in `Show`, which may run again and again on the same cell.
 */
#include "Client/DistrictGoal/DistrictGoalListItem.h"

#include "Client/DistrictGoal/DistrictGoalFactory.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/UI/Widgets/ProgressBars.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Label.h"
#include "Shared/User/Parts/UserDistrictGoals.h"
#include "Shared/User/User.h"
#include "WebContent/Records/DistrictRecords.h"

namespace Game
{
DESCRIBE_TYPE(DistrictGoalListItem, ListCell, FIELD(_districtGoalPreset), FIELD(_goalImage), FIELD(_backgroundImage),
              FIELD(_descriptionLabel), FIELD(_countProgressLabel), FIELD(_sliderProgressBar), FIELD(_completeState),
              FIELD(_notCompleteState));

void DistrictGoalListItem::Init()
{
    const WebContent::Goals& goal = *InputParams();
    const UserDistrictGoals& goals = Client().User->DistrictGoals();
    Show(goal, goals.GetGoalCurrentProgress(goal.DistrictId, goal.Id),
         goals.GetGoalMaxProgress(goal.DistrictId, goal.Id), goals.CheckGoalCompleted(goal.DistrictId, goal.Id));
}

void DistrictGoalListItem::Show(const WebContent::Goals& goal, int currentProgress, int maxProgress, bool goalCompleted)
{
    // Ends the language subscription of the goal shown before, which would otherwise write its own
    // description over the new one when the language changes.
    Disposables().Clear();
    const DistrictGoalFactory factory(*Client().Content, *Client().LocalizationSystem, *_districtGoalPreset);
    const GoalInfoData info = factory.GetInfoForGoal(goal);
    IconBinding::Set(*_goalImage, info.Look.Icon);
    _goalImage->SetColor(info.Look.IconColor);
    _backgroundImage->SetColor(info.Look.BackgroundColor);
    // The factory is local and so captured as a copy, but the goal is captured by reference: it
    // must live until the next `Show` or the end of the cell.
    LanguageProvider::NowAndOnChange([this, factory, &goal] {
        _descriptionLabel->SetText(factory.GetInfoForGoal(goal).Description);
    }).AddTo(Disposables());
    // The label and the bar can differ. At 3 of 12 the bar stands at 0.25, but a completed goal at
    // 8 of 10 fills it while the label still reads "8/10".
    _countProgressLabel->SetText(Format("{0:N0}/{1:N0}", currentProgress, maxProgress));
    // One that was reached before the game data has raised its target stays reached.
    _sliderProgressBar->SetPercent(
        goalCompleted ? 1 : static_cast<float>(currentProgress) / static_cast<float>(maxProgress));
    RestartEither(goalCompleted, _completeState, _notCompleteState);
}
}
