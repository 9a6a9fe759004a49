/*
 * Fills in a stunt's icons and names and compares its figures with those of the equipped stunt. A
 * table gives each figure its phrase, the function that reads it and how it is rounded and judged.
 * Init walks the table and the info lines side by side, and can be run again for another
 * selection.
 */
#include "Client/UI/Garage/Stunts/GarageStuntInfo.h"

#include "Client/UI/Garage/GarageStuntInfoItem.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(GarageStuntInfo, Component, FIELD(_stuntIcon), FIELD(_categoryIcon), FIELD(_stuntTitle),
              FIELD(_categoryTitle), FIELD(_infoItems));

namespace
{
using Stunt = WebContent::Stunts;

struct Figure
{
    const char* Title;
    float (*Of)(const Stunt&);
    float Precision = 1;
    bool IsLessBetter = false;
};

// The order has to match _infoItems, which is filled by position. The time is divided by 1000, so
// 1500 becomes 1.5, and for it alone a lower value is the better one. The nitro ratio becomes a
// whole percentage: 0.25 gives 25.
constexpr Figure Figures[] = {
    {"garage_stunt_skill_points", [](const Stunt& stunt) -> float { return stunt.RespectCountBase; }},
    {"garage_stunt_skill_time", [](const Stunt& stunt) { return stunt.RespectTimeBase.Count / 1000.0f; }, 0.01f, true},
    {"garage_stunt_skill_extra", [](const Stunt& stunt) -> float { return stunt.RespectCountExtra; }},
    {"garage_stunt_skill_multiplier", [](const Stunt& stunt) { return stunt.StuntCountMultiplier; }, 0.01f},
    {"garage_stunt_skill_nitro",
     [](const Stunt& stunt) -> float { return Math::RoundToInt(stunt.NitroAdditionalRatio * 100); }},
};
}

void GarageStuntInfo::Init()
{
    // The stunt window calls Init again at each change of the shop, so the bindings of the last
    // call go first.
    Disposables().Clear();
    const Content& content = *Client().Content;
    const Stunt* selected = content.Stunts.Find(InputParams().SelectedCode);
    const Stunt* equipped = content.Stunts.Find(InputParams().EquippedCode);
    GetSceneObject().SetActive(selected != nullptr);
    if (!selected)
        return;

    IconBinding::Show(*_stuntIcon, selected->Preset).AddTo(Disposables());
    TextLabelExtensions::Localize(_stuntTitle, &content, selected->Title).AddTo(Disposables());
    if (const WebContent::StuntCategories* category = selected->CategoryResolve())
    {
        IconBinding::Show(*_categoryIcon, category->Preset).AddTo(Disposables());
        TextLabelExtensions::Localize(_categoryTitle, &content, category->TitlePhrase).AddTo(Disposables());
    }

    for (size_t index = 0; const Figure& figure : Figures)
    {
        // The scale of a line is the largest value among all stunts in the content, and not below
        // 0.
        float most = 0;
        for (const Stunt& stunt : content.Stunts)
            most = std::max(most, figure.Of(stunt));
        const float value = figure.Of(*selected);
        // Without a known equipped stunt both values are the same, and the increment comes to 0.
        const float before = equipped ? figure.Of(*equipped) : value;
        GarageStuntInfoItem& line = *_infoItems[index++];
        line.Init({figure.Title, most, std::min(value, before), std::max(value, before), figure.Precision})
            .AddTo(Disposables());
        line.OverrideMax(value);
        // The line takes the smaller value first, whichever stunt it belongs to; only the sign
        // here tells them apart. A selected 30 against an equipped 50 gives the range 30 to 50 and
        // an increment of -20.
        line.RefreshIncrement(line.RoundValue(value) - line.RoundValue(before), figure.IsLessBetter);
    }
}
}
