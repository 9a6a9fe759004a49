#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class GarageStuntDemo;
class GarageStuntInfo;
class StuntDemoAnimation;

struct GarageStuntDemoWindowParams
{
    int BikeId = 0;
    std::string StuntCode;
    Ref<StuntDemoAnimation> StuntDemo;
};

/// One stunt on the stage, with its figures: for a stunt that is a reward.
class GarageStuntDemoWindow final : public TypedWindow<GarageStuntDemoWindow, GarageStuntDemoWindowParams>
{
    OBJECT_TYPE(GarageStuntDemoWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override;

    Ref<GarageStuntInfo> _stuntInfo;
    Ref<GarageStuntDemo> _stuntDemo;
};
}
