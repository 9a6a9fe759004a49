#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Garage/BikeSlotModel.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
class Image;
class Label;
class Slider;
}

namespace Game
{
class BikeSlotMarkerView;
class TweenAnimation;

/// One slot with its level, which it follows.
class BikeSlotView final : public ClientInitializableComponent<BikeSlotModel>
{
    GAME_COMPONENT(BikeSlotView, BikeSlotModel)

    const BikeSlotModel& Model() const { return InputParams(); }
    Observable<> Clicked() const;
    TutorialTarget Target() const { return _slotButton; }
    /// A slot that is selected counts as looked at, and loses its badge.
    void SetSelected(bool isSelected) const;

private:
    void Init() override;
    void Refresh() const;

    Ref<Button> _slotButton;
    Ref<Image> _slotIconImage;
    Ref<Label> _slotTitleText;
    Ref<Label> _slotLevelText;
    Ref<Slider> _levelBar;
    Ref<SceneObject> _maxLevelAnchor;
    Ref<BikeSlotMarkerView> _markerView;
    Ref<TweenAnimation> _selected;
    Ref<TweenAnimation> _notSelected;
};

struct BikeSlotsViewParams
{
    int BikeId = 0;
};

/// The slots of one bike, laid out by the object that it is on: a strip in the bike choice, a list for upgrades.
class BikeSlotsView final : public ClientInitializableComponent<BikeSlotsViewParams>
{
    GAME_COMPONENT(BikeSlotsView, BikeSlotsViewParams)

    /// Fires with the slot's code.
    Observable<std::string> Clicked() const { return _clicked; }
    const std::vector<Ref<BikeSlotView>>& SlotViews() const { return _slotViews; }
    /// None if the bike has no such slot.
    Ref<BikeSlotView> GetSlotView(std::string_view slotCode) const;
    void SetSelectSlot(std::string_view slotCode) const;

private:
    void Init() override;

    Ref<BikeSlotView> _slotViewTemplate;

    std::vector<Ref<BikeSlotView>> _slotViews;
    ReactiveCommand<std::string> _clicked;
};
}
