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
class Content;
class PlayerBikeSkin;
class PlayerCharacterSkin;

namespace WebContent
{
struct Bikes;
}

/// A painted bike, with a rider if one is named, that goes through a ride on the spot. It has no physics.
class ShowBike final : public Component
{
    OBJECT_TYPE(ShowBike)

    /// A bike of the game data, in its own colour. Before it starts.
    void Choose(const Content& content, const WebContent::Bikes& bike);

    // Read when it starts.
    Ref<PlayerCharacterSkin> RiderSkin;
    /// One that the rider holds, by its code.
    std::string Stunt;
    /// How far the ride has got.
    float Seconds = 0;

private:
    void OnStarted() override;
    void OnFrame() override;
    void OnDestroyed() override { _disposables.Clear(); }
    void HoldStunt() const;
    void ShowBikeAt(float speed, float lean, float steering, float lift);

    // Also read when it starts.
    Ref<PlayerBikeSkin> _skin;
    /// Front, middle and rear, or one for all.
    std::vector<Color> _paints{Color::White};
    /// How the rider sits on this bike.
    Ref<AnimatorController> _postures;
    Ref<Sprite> _flag;
    /// Those of this kind of bike.
    Ref<BikeTypePreset> _stunts;

    /// By the seconds of a ride that repeats: km/h, lean and steering as -1..1, and degrees of a wheelie or stoppie.
    Curve _speed;
    Curve _lean;
    Curve _steering;
    Curve _wheelLift;
    bool _isInAir = false;
    float _rideSeconds = 16;

    Ref<PlayerBikeSkin> _bike;
    Ref<PlayerCharacterSkin> _rider;
    float _wheelAngle = 0;
    DisposableGroup _disposables;
};
}
