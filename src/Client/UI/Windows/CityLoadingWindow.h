#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class Slider;
}

namespace Game
{
/// What the loading window needs of the city's sector streamer.
class ISectorLoading
{
public:
    /// Nearest to `target` first.
    virtual void SortSectors(Vector3 target) = 0;
    /// Begins the loading anew.
    virtual void SetLoadingPriority(int sectorsPerFrame, float loadingRatio) = 0;
    /// Begins the loading anew, and fires once when it is done.
    virtual Observable<Unit> Loaded() = 0;
    /// 0..1
    virtual const ReadOnlyProperty<float>& LoadProgress() const = 0;

protected:
    ~ISectorLoading() = default;
};

/// What the loading window needs of the city's environment.
class IEnvironmentLoading
{
public:
    virtual bool IsLoaded() const = 0;
    virtual Observable<Unit> Loaded() const = 0;

protected:
    ~IEnvironmentLoading() = default;
};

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
