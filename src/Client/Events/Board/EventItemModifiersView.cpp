/*
 * Shows the modifiers of an event as a row of slots, rebuilt whenever the data generated for the
 * event is updated. `ModifiersOf` turns that data into items with either a type of bike or a
 * preset, and each slot shows its label or its icon by which of the two is filled.
 */
#include "Client/Events/Board/EventItemModifiersView.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Runtime/TemplatePool.h"
#include "Shared/Events/EventModel.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(EventBoardItemModifiersSlotView, Component, FIELD(_text), FIELD(_icon));
DESCRIBE_TYPE(EventItemModifiersView, Component, FIELD(_itemView));

namespace
{
// The order here is the order of the slots. One single type, a list of two types and one known
// category give four items.
std::vector<EventModifierItem> ModifiersOf(const GeneratedMissionInfoData& run, const Content& content)
{
    std::vector<EventModifierItem> items;
    if (!run.BikeType.empty())
        items.push_back({.BikeType = run.BikeType});
    for (const std::string& type : run.BikeTypes)
        items.push_back({.BikeType = type});
    // A category that the content does not list is left out, since there is no preset to show for
    // it.
    for (const std::string& code : {run.StuntCategory, run.StuntCategory2})
        if (const auto* category = content.StuntCategories.Find(code))
            items.push_back({.Preset = std::string(category->Preset)});
    return items;
}
}

void EventBoardItemModifiersSlotView::Init()
{
    const bool isText = !InputParams().BikeType.empty();
    // Both are set each time, because a slot from the pool may have shown the other kind before.
    _text->GetSceneObject().SetActive(isText);
    _icon->GetSceneObject().SetActive(!isText);
    if (isText)
        TextLabelExtensions::Localize(_text, Client().Content, InputParams().BikeType).AddTo(Disposables());
    else
        IconBinding::Show(*_icon, InputParams().Preset).AddTo(Disposables());
}

void EventItemModifiersView::Init()
{
    AtDispose([this] { _items.Clear(); });
    InputParams()
        .Event->GeneratedDataUpdated()
        .StartWith()
        .Subscribe([this] { UpdateModifiers(); })
        .AddTo(Disposables());
}

void EventItemModifiersView::UpdateModifiers()
{
    // Comes before the test for data, so that an event without any is left with an empty row.
    _items.Clear();
    const std::optional<GeneratedMissionInfoData>& run = InputParams().Event->GeneratedData();
    if (!run)
        return;
    for (const EventModifierItem& item : ModifiersOf(*run, *Client().Content))
    {
        auto& slot = Client().TemplatePool->Get(_itemView, item, &GetSceneObject()).AddTo(_items);
        // A slot taken from the pool may bring another scale with it, so it is set back to its
        // plain size under this parent.
        slot.GetTransform().SetLocalScale(Vector3::One);
    }
}
}
