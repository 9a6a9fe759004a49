#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Garage/Stunts/StuntShopState.h"

namespace Engine
{
class Button;
class Image;
class Label;
}

namespace Game
{
struct GarageStuntPanelItemParams
{
    int ButtonCode = 0;
    /// Empty for a button that is free.
    std::string StuntCode;
    bool IsSelected = false;
    bool IsAvailable = false;
};

/// One of the three stunt buttons, as the shop shows it.
class GarageStuntPanelItem final : public ClientInitializableComponent<GarageStuntPanelItemParams>
{
    GAME_COMPONENT(GarageStuntPanelItem, GarageStuntPanelItemParams)

    /// Fires with its code, and only while it is available.
    Observable<int> OnClicked() const;

private:
    void Init() override;

    Ref<Button> _clickButton;
    Ref<Label> _buttonCodeText;
    Ref<Image> _stuntIcon;
    Ref<SceneObject> _selected;
    Ref<SceneObject> _locked;
    Ref<SceneObject> _free;
};

/// The strip of the stunt buttons, of which one is selected.
class GarageStuntPanel final : public ClientInitializableComponent<std::shared_ptr<StuntShopState>>
{
    GAME_COMPONENT(GarageStuntPanel, std::shared_ptr<StuntShopState>)

private:
    void Init() override;
    void Refresh();

    Ref<Label> _title;
    /// In the order of the buttons' codes.
    std::vector<Ref<GarageStuntPanelItem>> _items;

    DisposableGroup _shown;
};
}
