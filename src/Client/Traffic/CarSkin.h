#pragma once

#include "Engine/Base/Color.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class BoxCollider;
class Visual;
}

namespace Game
{
class BikeColliderDetector;

struct CarSkinParams
{
    Color Paint;
};

/// One body of a car: its looks, what a bike runs into, and the space around it that counts as dangerously close.
/// It faces +z, with its origin on the ground below its middle.
class CarSkin final : public InitializableComponent<CarSkinParams>
{
    GAME_COMPONENT(CarSkin, CarSkinParams)

    /// Metres from its origin to its front.
    float Nose() const;
    /// The own bike has come close and got away again, without a touch or a crash.
    Observable<> NearMiss() const;

    bool IsShowing() const { return _skinContainer->IsActive(); }
    void ShowVisual() { _skinContainer->SetActive(true); }
    void HideVisual() { _skinContainer->SetActive(false); }
    /// Moves the looks by that much in the world, and leaves the colliders.
    void ShiftVisual(Vector3 offset);

private:
    void Init() override;
    void OnFrame() override;

    /// Metres.
    float _wheelRadius = 0.42f;
    std::vector<Ref<Transform>> _wheels;
    /// Holds all the looks.
    Ref<SceneObject> _skinContainer;
    std::vector<Ref<Visual>> _painted;
    Ref<BoxCollider> _body;
    Ref<BikeColliderDetector> _dangerousTrigger;

    Vector3 _prevPosition;
};
}
