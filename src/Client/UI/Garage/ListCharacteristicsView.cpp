/*
 * Turns each characteristic into a comparison line taken from the template pool. The line gets its
 * values with Get, and the calls after it replace parts of what those values gave, so their order
 * matters.
 */
#include "Client/UI/Garage/ListCharacteristicsView.h"

#include "Client/UI/Garage/GarageStuntInfoItem.h"
#include "Runtime/TemplatePool.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(ListCharacteristicsView, Component, FIELD(_skillViewTemplate));

void ListCharacteristicsView::Init()
{
    Disposables().Clear();
    // The views go with the disposables, so the references to them must go too.
    AtDispose([this] { _skillViews.clear(); });
    const Content& content = *Client().Content;
    for (const BikeSpecLine& line : InputParams())
    {
        const WebContent::Skills* skill = line.Skill(content);
        if (!skill)
            continue;
        const float current = line.Current;
        const float updated = line.Updated;
        GarageStuntInfoItem& view = Client().TemplatePool->Get(
            _skillViewTemplate, {std::string(skill->TitlePhrase), skill->MaxValue, current, updated},
            &GetSceneObject());
        view.OverrideMax(current);
        // A loss shows as a shorter bar.
        view.SetFrontBar(std::min(current, updated));
        // More weight is no gain, and a bar would say that it is.
        const bool isWeight = skill->Code == content.SkillSettings->BikeWeightSkillCode;
        view.ToggleIndicator(!isWeight);
        // Weight from 80 to 85 reads +5 but plays the negative tween; other skills would play the
        // positive one.
        view.RefreshIncrement(view.RoundValue(updated) - view.RoundValue(current), isWeight);
        _skillViews.push_back(&view.AddTo(Disposables()));
    }
}
}
