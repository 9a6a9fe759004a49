#pragma once

#include "Client/Player/Bike/Effects/BikeFx.h"
#include "Client/Player/Bike/Effects/FxParticleSystem.h"
#include "Engine/Base/Curve.h"

namespace Game
{
struct BikeCollision;

/// What flies where the bike hits or scrapes something.
class BikeDamageFx final : public BikeFx
{
    GAME_COMPONENT(BikeDamageFx, BikeFxParams)

    enum class FxComposition
    {
        RelativeToSides, ///< an effect each for left, right, front and bottom
        United,          ///< one for all
    };

    /// Whether it has the effects that its composition needs; without them it does nothing.
    bool IsValid() const;
    void PlayFrontFx() { Play(_frontFx); }
    void PlayBottomFx() { Play(_bottomFx); }

protected:
    void OnCreated() override;
    void Init() override;

private:
    bool IsUnited() const { return _fxComposition == FxComposition::United; }
    std::vector<FxParticleSystem*> Groups();
    void SwitchOff();
    /// Tells the emitters how fast the bike goes.
    void CarryAlong();
    void Play(FxParticleSystem& side);
    /// The direction from the bike's origin, in the bike's own axes; none for a contact without points.
    std::optional<Vector3> DirectionOf(const BikeCollision& collision) const;
    void OnContactBegun(const BikeCollision& collision);
    void OnContactStays(const BikeCollision& collision);
    void Scrape(bool isLeft, bool isRight, float share);

    FxComposition _fxComposition = FxComposition::RelativeToSides;
    FxParticleSystem _leftFx;
    FxParticleSystem _rightFx;
    FxParticleSystem _frontFx;
    FxParticleSystem _bottomFx;
    FxParticleSystem _unitedFx;
    /// The sideways share of the way to a contact above which it counts as left or right.
    float _dotSideThreshold = 0.2f;
    /// The share of the scraping effects' rates, by signed km/h.
    Curve _emissionRateCurve = Curve::Ease(0, 0, 100, 1);
};

using BikeDamageFxComposition = BikeDamageFx::FxComposition;
DESCRIBE_ENUM(BikeDamageFxComposition, RelativeToSides, United)
}
