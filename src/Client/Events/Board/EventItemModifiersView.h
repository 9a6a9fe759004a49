#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class EventModel;

struct EventModifierItem
{
    /// Either the code of a type of bike,
    std::string BikeType;
    /// or the preset of a category of stunts.
    std::string Preset;
};

class EventBoardItemModifiersSlotView final : public ClientInitializableComponent<EventModifierItem>
{
    GAME_COMPONENT(EventBoardItemModifiersSlotView, EventModifierItem)

private:
    void Init() override;

    Ref<Label> _text;
    Ref<Image> _icon;
};

struct EventItemModifiersViewParams
{
    std::shared_ptr<const EventModel> Event;
};

/// The types of bike that an event admits or favours, and then the categories of stunts that it favours. It follows
/// what the server draws for the event.
class EventItemModifiersView final : public ClientInitializableComponent<EventItemModifiersViewParams>
{
    GAME_COMPONENT(EventItemModifiersView, EventItemModifiersViewParams)

private:
    void Init() override;
    void UpdateModifiers();

    Ref<EventBoardItemModifiersSlotView> _itemView;

    DisposableGroup _items;
};
}
