#pragma once

#include "Client/Player/Bike/NetworkType.h"
#include "Client/Player/Bike/Skin/BikeMaterials.h"
#include "Client/Player/Bike/Skin/SkinBase.h"

namespace Engine
{
class Sprite;
}

namespace Game
{
class BikeDamageFx;
class BikeFlagView;
class BikeLights;
class EmoticonMesh;

/// Where the parts of a bike that move are at one moment.
struct BikePosture
{
    /// Degrees to the right.
    float Steering = 0;
    // The hubs' way from mid-travel, and their spin.
    Vector3 FrontTravel;
    Vector3 RearTravel;
    Quaternion FrontSpin;
    Quaternion RearSpin;
};

/// Where a rider holds a bike: places for the wrists, the ankles and the middle between the hips.
struct BikeIkSettings
{
    RECORD(BikeIkSettings)

    Ref<Transform> LeftHandle;
    Ref<Transform> RightHandle;
    Ref<Transform> LeftFoot;
    Ref<Transform> RightFoot;
    Ref<Transform> Pelvis;
    /// The left ankle while the bike stands.
    Ref<Transform> Ground;

    bool IsComplete() const { return LeftHandle && RightHandle && LeftFoot && RightFoot && Pelvis && Ground; }
};

/// The flame and the trace of the nitro.
class INitroVfxController
{
public:
    virtual void UpdateFire(Color color) = 0;
    virtual void UpdateShape(const std::string& traceShape, Color traceColor) = 0;
    virtual void SetIntensity(bool isActive) = 0;
    virtual void SetDirection(int direction) = 0;
    virtual void SetVelocity(Vector3 velocity) = 0;

protected:
    ~INitroVfxController() = default;
};

struct PlayerBikeSkinParams
{
    Game::NetworkType NetworkType = Game::NetworkType::Garage;
    /// None for a bike that is only looked at.
    Ref<BikePhysics> Physics;
};

/// The model of one kind of bike. It faces +z, with its origin on the ground between the wheels; see docs/looks.md.
/// Each use begins in the paint that it left the factory in, and with the flag of the use before.
class PlayerBikeSkin : public WithParams<SkinBase, PlayerBikeSkinParams>
{
    GAME_COMPONENT(PlayerBikeSkin, PlayerBikeSkinParams)

    using SkinParams = PlayerBikeSkinParams;

    /// Turns the handlebar, slides the fork, swings the rear arm and spins the wheels.
    void ShowPosture(const BikePosture& posture);

    void SetFrontPartsColor(Color color) { _bikeMaterials.SetFrontPartsColor(color); }
    void SetMiddlePartsColor(Color color)
    {
        _bikeMaterials.SetMiddlePartsColor(color);
        _middlePaint.SetValue(color);
    }
    const ReactiveProperty<Color>& MiddlePaint() const { return _middlePaint; }
    void SetRearPartsColor(Color color) { _bikeMaterials.SetRearPartsColor(color); }
    void ChangeFlagEnabledState(bool isEnabled);
    /// Also switches the flag on.
    void SetFlag(Ref<Sprite> picture);

    // Each does nothing on a bike without nitro effects.
    void UpdateNitroVisual(Color fireColor, const std::string& traceShape, Color traceColor);
    void UpdateNitroIntensity(bool isActive);
    void UpdateNitroDirection(int direction);
    void UpdateNitroVelocity(Vector3 velocity);

    Transform& RootPoint() const { return *_rootPoint; }
    /// The middle of the rack's top.
    Transform& CargoContainer() const { return *_cargoContainer; }
    /// The mouths of the exhausts; their z axes point out.
    const std::vector<Ref<Transform>>& NitroAnchors() const { return _nitroAnchors; }
    const BikeIkSettings& IkSettings() const { return _ikSettings; }

    // Each may be none.
    Ref<EmoticonMesh> GetEmoticonMesh() const { return _emoticonMesh; }
    Ref<BikeLights> GetBikeLights() const { return _bikeLights; }
    Ref<BikeFlagView> Flag() const { return _flag; }
    /// What flies from a damaged cargo. Whoever carries the cargo initialises its effect.
    Ref<BikeDamageFx> CargoDocDamageFx() const { return _cargoDocDamageFx; }
    Ref<BikeDamageFx> CargoFoodDamageFx() const { return _cargoFoodDamageFx; }
    Ref<BikeDamageFx> CargoBoxDamageFx() const { return _cargoBoxDamageFx; }

protected:
    void Init() override;
    void OnDestroyed() override;

private:
    void StartEffects(const std::vector<Ref<BikeFx>>& effects);

    Color _factoryPaint;
    Ref<Transform> _rootPoint;
    /// Turns about its y axis.
    Ref<Transform> _steerAxle;
    /// Its child, which slides along that axis and carries the front wheel. At rest it is at its parent's origin.
    Ref<Transform> _forkSlider;
    Ref<Transform> _frontWheelMesh;
    /// Turns about x, with the rear wheel as its child.
    Ref<Transform> _rearSuspension;
    Ref<Transform> _rearWheelMesh;
    Ref<Transform> _cargoContainer;
    std::vector<Ref<Transform>> _nitroAnchors;
    BikeIkSettings _ikSettings;

    /// Run on every bike in the city, and on the own bike only.
    std::vector<Ref<BikeFx>> _cityEffects;
    std::vector<Ref<BikeFx>> _localEffects;
    Ref<BikeDamageFx> _cargoDocDamageFx;
    Ref<BikeDamageFx> _cargoFoodDamageFx;
    Ref<BikeDamageFx> _cargoBoxDamageFx;
    Ref<EmoticonMesh> _emoticonMesh;
    Ref<BikeLights> _bikeLights;
    Ref<BikeFlagView> _flag;
    Ref<INitroVfxController> _nitroVfxController;

    BikeMaterials _bikeMaterials;
    ReactiveProperty<Color> _middlePaint;
};
}
