#include "Client/UI/Garage/ListCharacteristicsView.h"

#include "Client/UI/Garage/GarageStuntInfoItem.h"
#include "Engine/Base/Math.h"
#include "Runtime/TemplatePool.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(ListCharacteristicsView, Component, FIELD(_skillViewTemplate));

void ListCharacteristicsView::Init()
{
    Disposables().Clear();
    AtDispose([this] { _skillViews.clear(); });
    const Content& content = *Client().Content;
    for (const BikeSpecLine& line : InputParams())
    {
        const auto skill =
            std::ranges::find_if(content.Skills, [&](auto& other) { return other.Code == line.SkillCode; });
        if (skill == content.Skills.end())
            continue;
        const float current = Math::Clamp(line.Current, 0.0f, skill->MaxValue);
        const float updated = Math::Clamp(line.Updated, 0.0f, skill->MaxValue);
        GarageStuntInfoItem& view = Client().TemplatePool->Get(
            _skillViewTemplate, {std::string(skill->TitlePhrase), skill->MaxValue, current, updated},
            &GetSceneObject());
        view.OverrideMax(current);
        // A loss shows as a shorter bar.
        view.SetFrontBar(std::min(current, updated));
        // More weight is no gain, and a bar would say that it is.
        view.ToggleIndicator(skill->Code != content.SkillSettings->BikeWeightSkillCode);
        _skillViews.push_back(&view.AddTo(Disposables()));
    }
}
}
