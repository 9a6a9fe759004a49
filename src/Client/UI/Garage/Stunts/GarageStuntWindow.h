#pragma once

#include "Client/UI/Garage/Stunts/GarageStuntScroller.h"
#include "Client/UI/Windows/TypedWindow.h"
#include "Shared/User/Parts/UserStuntChecks.h"

namespace Game
{
class GarageStuntButtons;
class GarageStuntDemo;
class GarageStuntInfo;
class GarageStuntPanel;
class MoneyViews;
class StuntDemoAnimation;

struct GarageStuntWindowParams
{
    /// The check that has led here, if any: the shop points at the stunts that it asks for.
    std::shared_ptr<UserStuntChecks::StuntCheck> StuntCheck;
    Ref<StuntDemoAnimation> StuntDemo;
};

/// The stunt shop: stunts are watched, bought and put on the three buttons. The stage is seen through its middle.
class GarageStuntWindow final : public TypedWindow<GarageStuntWindow, GarageStuntWindowParams>
{
    OBJECT_TYPE(GarageStuntWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override;
    void InitList(const std::shared_ptr<StuntShopState>& shop);
    void ShowSelected(const StuntShopState& shop);

    Ref<MoneyViews> _moneyViews;
    Ref<GarageStuntPanel> _stuntPanel;
    GarageStuntScroller _stuntScroller;
    Ref<GarageStuntButtons> _stuntButtons;
    Ref<GarageStuntInfo> _stuntInfo;
    Ref<GarageStuntDemo> _stuntDemo;
};
}
