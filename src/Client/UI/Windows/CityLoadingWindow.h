#pragma once

#include "Client/UI/Windows/CityLoadingSources.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class Slider;
}

namespace Game
{
struct CityLoadingWindowParams
{
    Ref<ISectorLoading> SectorManager;
    /// What moves with the local player.
    Ref<Transform> Player;
    Ref<IEnvironmentLoading> Environment;
};

/// Covers the screen while the sectors around the player are streamed in, and then closes itself.
class CityLoadingWindow final : public TypedWindow<CityLoadingWindow, CityLoadingWindowParams>
{
    OBJECT_TYPE(CityLoadingWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    WindowLayer Layer() const override { return WindowLayer::CityLoadingWindow; }

private:
    void Init() override;
    void LoadSectors();
    void OnSectorsLoaded();

    Ref<Slider> _loadingBar;
    Ref<TweenAnimation> _loadingTween;
};
}
