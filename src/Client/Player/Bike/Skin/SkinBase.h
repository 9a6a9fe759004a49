#pragma once

#include "Client/Player/Bike/Effects/BikeFx.h"
#include "Client/Player/Bike/NetworkType.h"

namespace Engine
{
struct StateMoment;
}

namespace Game
{
class BikeAnimationController;
class TrajectoryInAirHelper;

/// Switches what is seen of a skin.
class FadeContainer final : public Component
{
    OBJECT_TYPE(FadeContainer)

    void Appear() { SetShown(true); }
    void Disappear() { SetShown(false); }

private:
    void SetShown(bool isShown);

    std::vector<Ref<SceneObject>> _targets;
};

/// The model of a bike or of a rider. Skins are pooled, and one serves many views in turn: whatever `Init` sets up,
/// `Dispose` takes down. A skin derives from `WithParams<SkinBase, Record>`.
class SkinBase : public InitializableComponentBase
{
    RECORD(SkinBase)

    bool IsShowing() const { return _isShowing; }
    void ShowVisual();
    void HideVisual();

    BikeAnimationController& GetBikeAnimationController() const { return *_bikeAnimationController; }
    Observable<StateMoment> StuntFinished() const;
    // Silent, and 0, on any skin but that of the own bike.
    Observable<float> InAirCalculatedTime() const;
    float GetTimeInAir() const;

    void Dispose() override;

protected:
    /// Called by the hook `Init()`. Without physics the skin is a figure whose animator is driven by hand.
    void Follow(Ref<BikePhysics> physics, NetworkType networkType);

private:
    Ref<FadeContainer> _fadeContainer;
    Ref<BikeAnimationController> _bikeAnimationController;
    Ref<TrajectoryInAirHelper> _trajectoryInAirHelper;

    bool _isShowing = false;
};
}
