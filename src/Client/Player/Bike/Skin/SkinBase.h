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

/// Foresees how long a jump will last.
class AirTimePredictor : public BikeFx
{
public:
    /// Seconds, at each take-off.
    virtual Observable<float> InAirCalculatedTime() const = 0;
    virtual float GetTimeInAir() const = 0;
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
    // Silent, and 0, on a skin without a predictor.
    Observable<float> InAirCalculatedTime() const;
    float GetTimeInAir() const;

    void Dispose() override;

protected:
    /// For the hook `Init()`. Without physics the skin is a figure whose animator is driven by hand.
    void Follow(Ref<BikePhysics> physics, NetworkType networkType);

private:
    Ref<FadeContainer> _fadeContainer;
    Ref<BikeAnimationController> _bikeAnimationController;
    Ref<AirTimePredictor> _trajectoryInAirHelper;

    bool _isShowing = false;
};
}
