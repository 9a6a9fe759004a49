#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class Visual;
}

namespace Game
{
class BikePhysics;
class TweenAnimation;

/// The glow around a lamp. Its object's z axis points into the lamp, so that it is brightest for a camera that looks
/// the same way. Brightness is written as an alpha value, where 1 is dark.
class FxBikeLightsBase : public Component
{
    RECORD(FxBikeLightsBase)

    enum class States
    {
        None,
        Garage,
        City,
    };

    /// 0..1
    float FacingFactor(const Transform& camera) const;
    /// Turns the glow to the camera, or with none lays it on the lamp, level however the bike leans.
    void Face(const Transform* camera);
    void ChangeStateMesh(States state);
    void ChangeLightBrightness(float alpha);
    void ChangeSize(float size);
    float Alpha() const;

private:
    /// Stands on a child. Its shader draws the glow and the lens flare.
    Ref<Visual> _glowMeshRenderer;
    Ref<TweenAnimation> _stateInGarage;
    Ref<TweenAnimation> _stateInCity;

    States _state = States::None;
};

class HeadLightFx final : public FxBikeLightsBase
{
    OBJECT_TYPE(HeadLightFx)

    /// Metres.
    float Size = 1;
    float Brightness = 1; ///< 0..1
};

class RearLightFx final : public FxBikeLightsBase
{
    OBJECT_TYPE(RearLightFx)

    /// Metres, as a rule.
    float MinSize = 0.5f;
    float MaxSize = 1; ///< Metres, while the bike brakes.
    /// 0..1, seen from the side.
    float MinBrightness = 0;
    float MaxValueBrightnessBraking = 1; ///< Seen from behind while the bike brakes or stands.
    float MaxValueBrightnessMove = 0.5f; ///< Seen from behind while it rolls.
};

/// The lamps of one skin. The bike's view calls one of the two updates in every frame.
class BikeLights final : public Component
{
    OBJECT_TYPE(BikeLights)

    void UpdateLocalBikeLightsInCity(const Transform& camera, const BikePhysics& physics);
    /// `velocity` is the speed along the bike, negative backwards.
    void UpdateRemoteAndGarageBikeLights(const Transform& camera, bool isGarage, float velocity);

private:
    enum class Motion
    {
        Standing,
        Moving,
        Braking,
    };

    void Shine(const Transform& camera, Motion motion, bool isEased);
    void Arrange(const Transform* camera, FxBikeLightsBase::States state);

    std::vector<Ref<HeadLightFx>> _headLights;
    std::vector<Ref<RearLightFx>> _rearLights;
    /// What a second changes of the rear lights' size and alpha in the garage.
    float _rearLightTransitionSpeed = 0.2f;

    float _sizeLight = 0;
    float _valueBrightnessRearLight = 0;
};
}
