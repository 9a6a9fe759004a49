#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Button;
}

namespace Game
{
class StuntDemoAnimation;

struct GarageStuntDemoParams
{
    Ref<StuntDemoAnimation> StuntDemo;
    int BikeId = 0;
};

/// Shows the stage while it lives, and has the buttons that start and stop a showing.
class GarageStuntDemo final : public InitializableComponent<GarageStuntDemoParams>
{
    GAME_COMPONENT(GarageStuntDemo, GarageStuntDemoParams)

    /// Takes effect at the next start.
    void SetStuntCode(std::string stuntCode) { _stuntCode = std::move(stuntCode); }

private:
    void Init() override;
    void OnStartButtonClicked();
    void OnStopButtonClicked();
    void ShowPlaying(bool isPlaying) const;

    Ref<Button> _startButton;
    Ref<Button> _stopButton;

    std::string _stuntCode;
    DisposableSlot _play;
};
}
