#pragma once

#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"

namespace Game
{
enum class LightType
{
    Red,
    Yellow,
    Green,
};
DESCRIBE_ENUM(LightType, Red, Yellow, Green)

/// One head of a traffic light. Of its four lamp objects one is active at a time.
class TrafficLightGroup final : public Component
{
    OBJECT_TYPE(TrafficLightGroup)

    void UpdateState(bool readyToBlink, LightType state);
    std::array<Ref<Transform>, 4> RequiredTransforms() const { return {Red, Yellow, Green, GreenBlink}; }

    Ref<Transform> Red;
    Ref<Transform> Yellow;
    Ref<Transform> Green;
    Ref<Transform> GreenBlink;
};

class TrafficLight final : public Component
{
    OBJECT_TYPE(TrafficLight)

    void Init(int id) { Id = id; }
    Vector3 Position() const { return GetTransform().Position(); }
    /// A head that lacks a lamp is left as it is.
    void UpdateState(bool readyToBlink, LightType state);

    /// Given by the baker, from 1. A light with 0 has no schedule.
    int Id = 0;
    /// How many lane entries the baker lists for it.
    int LightCount = 2;
    std::vector<Ref<TrafficLightGroup>> TrafficLightGroups;
};

/// Switches a visual on and off while its object is active: the blinking green.
class BlinkingLamp final : public Component
{
    OBJECT_TYPE(BlinkingLamp)

private:
    void OnFrame() override;

    Ref<Component> _visual;
    /// Seconds, lit and dark together.
    float _period = 0.5f;
};
}
