#pragma once

#include "Client/Player/Bike/DetailPace.h"
#include "Engine/Scene/Layers.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class CarSkin;
class CarSpawnSettings;
class TemplatePool;

struct CarViewParams
{
    Ref<Game::TemplatePool> TemplatePool;
    /// An index of the settings' `CarSkins`. It may be a stranger's word: any other number gives the first.
    int CarSkinTemplateId = 0;
    Ref<Game::CarSpawnSettings> CarSpawnSettings;
};

/// Wears a car's skin, and lays it onto the road on slopes.
class CarView final : public InitializableComponent<CarViewParams>
{
    GAME_COMPONENT(CarView, CarViewParams)

    /// None while the view is not initialised.
    Ref<CarSkin> Skin() const { return _skin; }
    Observable<> NearMiss() const;
    void ShowVisual();
    void HideVisual();

    /// Eases the skin onto the ground below both axles, if there is any.
    void UpdatePositionAndRotation();
    void ResetPositionAndRotation();
    /// Shows the skin that far from the car, in the world.
    void ShiftSkin(Vector3 offset);

private:
    void Init() override;

    LayerMask _roadLayerMask;
    /// Metres that the rays reach down from the axles.
    float _maxDistance = 20;
    /// Shares of what is left, per second.
    float _rotateSpeed = 10;
    float _moveSpeed = 10;
    Ref<Transform> _frontAxle;
    Ref<Transform> _rearAxle;

    Ref<CarSkin> _skin;
    DetailPace _looks;
    float _secondsSinceLook = 0;
};
}
