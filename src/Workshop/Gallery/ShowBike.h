#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Curve.h"
#include "Engine/Base/Disposable.h"
#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Engine
{
class AnimatorController;
class Sprite;
}

namespace Game
{
class BikeTypePreset;
class PlayerBikeSkin;
class PlayerCharacterSkin;

/// A painted bike, with a rider if one is named, that goes through a ride on the spot. It has no physics.
class ShowBike final : public Component
{
    OBJECT_TYPE(ShowBike)

    // Read when it starts.
    Ref<PlayerBikeSkin> Skin;
    /// Front, middle and rear, or one for all.
    std::vector<Color> Paints{Color::White};
    /// How the rider sits on this bike.
    Ref<AnimatorController> Postures;

private:
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override { _disposables.Clear(); }
    void HoldStunt() const;
    void ShowBikeAt(float speed, float lean, float steering, float lift);

    Ref<Sprite> _flag;
    Ref<PlayerCharacterSkin> _riderSkin;

    /// By the seconds of a ride that repeats: km/h, lean and steering as -1..1, and degrees of a wheelie or stoppie.
    Curve _speed;
    Curve _lean;
    Curve _steering;
    Curve _wheelLift;
    bool _isInAir = false;
    /// A stunt that the rider holds, by its code in these.
    Ref<BikeTypePreset> _stunts;
    std::string _stunt;
    float _rideSeconds = 16;
    /// How far the ride has got.
    float _seconds = 0;

    Ref<PlayerBikeSkin> _bike;
    Ref<PlayerCharacterSkin> _rider;
    float _wheelAngle = 0;
    DisposableGroup _disposables;
};
}
