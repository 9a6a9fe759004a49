/*
 * Turns a light's colour into active lamp objects on each of its heads, and blinks the visual of a
 * lamp by the clock.
 */
#include "Client/City/TrafficLight.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/SceneObject.h"

namespace Game
{
DESCRIBE_TYPE(TrafficLightGroup, Component, FIELD(Red), FIELD(Yellow), FIELD(Green), FIELD(GreenBlink));
DESCRIBE_TYPE(TrafficLight, Component, FIELD(Id), FIELD(LightCount), FIELD(TrafficLightGroups));
DESCRIBE_TYPE(BlinkingLamp, Component, FIELD(_visual), FIELD(_period));

void TrafficLightGroup::UpdateState(bool readyToBlink, LightType state)
{
    Red->GetSceneObject().SetActive(state == LightType::Red);
    Yellow->GetSceneObject().SetActive(state == LightType::Yellow);
    Green->GetSceneObject().SetActive(state == LightType::Green && !readyToBlink);
    GreenBlink->GetSceneObject().SetActive(state == LightType::Green && readyToBlink);
}

void TrafficLight::UpdateState(bool readyToBlink, LightType state)
{
    const auto isThere = [](const Ref<Transform>& lamp) { return static_cast<bool>(lamp); };
    // The check comes before the call because the head's own update dereferences all four lamps.
    for (const Ref<TrafficLightGroup>& head : TrafficLightGroups)
        if (head && std::ranges::all_of(head->RequiredTransforms(), isThere))
            head->UpdateState(readyToBlink, state);
}

void BlinkingLamp::OnFrame()
{
    // With a period of 0.5, time 10.1 leaves 0.1, which is below 0.25 and lit; 10.3 leaves 0.3 and
    // is dark.
    if (_visual)
        _visual->SetEnabled(std::fmod(Time::Now(), _period) < _period / 2);
}
}
