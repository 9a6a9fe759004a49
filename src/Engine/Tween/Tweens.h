#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/Quaternion.h"
#include "Engine/Base/RecordDesc.h"
#include "Engine/Tween/Tween.h"

namespace Engine
{
class Transform;

/// A value that a tween can read and write.
template <class T>
struct TweenProperty
{
    std::function<T()> Get;
    std::function<void(const T&)> Set;
    /// Becomes the tween's owner; may be left out.
    Ref<Object> Owner;
};

enum class RotateMode
{
    Fast,          ///< the short way to the goal
    FastBeyond360, ///< angle by angle, so a goal of 720 makes two turns
    WorldAxisAdd,  ///< turns by the angles, about the axes around the target
    LocalAxisAdd,  ///< turns by the angles, about the target's own axes
};
DESCRIBE_ENUM(RotateMode, Fast, FastBeyond360, WorldAxisAdd, LocalAxisAdd)

/// What stands in for the part of a text that is not written yet.
enum class ScrambleMode
{
    None, ///< what is left of the old text
    All,
    Uppercase,
    Lowercase,
    Numerals,
    Custom,
};
DESCRIBE_ENUM(ScrambleMode, None, All, Uppercase, Lowercase, Numerals, Custom)

struct TextTweenOptions
{
    /// Tags such as <b> appear whole and take no time.
    bool HasMarkup = false;
    ScrambleMode Scramble = ScrambleMode::None;
    std::string CustomCharacters;
};

struct PunchParams
{
    RECORD(PunchParams)

    /// How many times it swings out, to either side.
    int Vibrato = 10;
    /// 0..1: how far it swings to the far side of its place of rest.
    float Elasticity = 1;
};

struct ShakeParams
{
    RECORD(ShakeParams)

    /// The farthest it gets from its place of rest, in the unit of what is shaken.
    float Strength = 90;
    /// Jolts per second.
    int Vibrato = 10;
    /// Degrees by which a jolt may differ from going straight back.
    float Randomness = 90;
    bool FadeOut = false;
};

enum class PathShape
{
    Straight,
    Smooth,
};

/// Makes tweens. Each kind works on any property: `Tweens::Punch(Tweens::ScaleOf(transform), size, 0.3f)`.
namespace Tweens
{
/// `PropertyOf<&Light::Intensity, &Light::SetIntensity>(light)`
template <auto Getter, auto Setter, std::derived_from<Object> Target>
auto PropertyOf(Target& target)
{
    using Value = std::remove_cvref_t<decltype((target.*Getter)())>;
    const Ref<Target> ref(&target);
    const auto get = [ref] { return ref ? (ref.Get()->*Getter)() : Value(); };
    const auto set = [ref](const Value& value) {
        if (Target* living = ref.Get())
            (living->*Setter)(value);
    };
    return TweenProperty<Value>{get, set, ref};
}

TweenProperty<Vector3> PositionOf(Transform& transform);
TweenProperty<Quaternion> RotationOf(Transform& transform);
TweenProperty<Vector3> LocalPositionOf(Transform& transform);
TweenProperty<Quaternion> LocalRotationOf(Transform& transform);
TweenProperty<Vector3> ScaleOf(Transform& transform);
/// The alpha of a colour.
TweenProperty<float> AlphaOf(TweenProperty<Color> color);

// These are templates so that tweens need neither the canvas nor physics.

template <class Body>
TweenProperty<Vector3> BodyPositionOf(Body& body)
{
    const Ref<Body> ref(&body);
    return {[ref] { return ref->Position(); }, [ref](Vector3 position) { ref->SetPose(position, ref->Rotation()); },
            ref};
}

template <class Body>
TweenProperty<Quaternion> BodyRotationOf(Body& body)
{
    const Ref<Body> ref(&body);
    return {[ref] { return ref->Rotation(); }, [ref](Quaternion rotation) { ref->SetPose(ref->Position(), rotation); },
            ref};
}

template <class Rectangle>
TweenProperty<Vector2> AnchoredPositionOf(Rectangle& rectangle)
{
    return PropertyOf<&Rectangle::AnchoredPosition, &Rectangle::SetAnchoredPosition>(rectangle);
}

/// Changes the colour of a graphic or a light.
template <class Target>
TweenProperty<Color> ColorOf(Target& target)
{
    const Ref<Target> ref(&target);
    if constexpr (requires { target.GetColor(); })
        return PropertyOf<&Target::GetColor, &Target::SetColor>(target);
    else
        return {[ref] { return ref->Color; }, [ref](Color color) { ref->Color = color; }, ref};
}

template <class Label>
TweenProperty<std::string> TextOf(Label& label)
{
    return PropertyOf<&Label::GetText, &Label::SetText>(label);
}

Tween To(TweenProperty<float> property, float goal, float seconds);
Tween To(TweenProperty<int> property, int goal, float seconds);
Tween To(TweenProperty<Vector2> property, Vector2 goal, float seconds);
Tween To(TweenProperty<Vector3> property, Vector3 goal, float seconds);
Tween To(TweenProperty<Color> property, Color goal, float seconds);
Tween To(TweenProperty<Quaternion> property, Vector3 degrees, float seconds, RotateMode mode = RotateMode::Fast);
/// Writes the text letter by letter; a relative tween appends it.
Tween To(TweenProperty<std::string> property, std::string goal, float seconds, TextTweenOptions options = {});
/// A number that is only shown, never read.
Tween Between(float from, float to, float seconds, std::function<void(float)> show);

/// Out by `offset`, then swinging back to rest.
Tween Punch(TweenProperty<Vector2> property, Vector2 offset, float seconds, const PunchParams& params = {});
Tween Punch(TweenProperty<Vector3> property, Vector3 offset, float seconds, const PunchParams& params = {});
Tween Punch(TweenProperty<Quaternion> property, Vector3 degrees, float seconds, const PunchParams& params = {});

/// Random jolts that end at the place of rest.
Tween Shake(TweenProperty<Vector2> property, float seconds, const ShakeParams& params);
Tween Shake(TweenProperty<Vector3> property, float seconds, const ShakeParams& params);
Tween Shake(TweenProperty<Quaternion> property, float seconds, const ShakeParams& params);

/// Moves from the present value through all `points`, at even speed but for the ease.
Tween Path(TweenProperty<Vector3> property, std::vector<Vector3> points, float seconds,
           PathShape shape = PathShape::Straight);

// The everyday ones.

Tween Move(Transform& transform, Vector3 goal, float seconds);
Tween Rotate(Transform& transform, Vector3 degrees, float seconds, RotateMode mode = RotateMode::Fast);
Tween MoveLocal(Transform& transform, Vector3 goal, float seconds);
Tween RotateLocal(Transform& transform, Vector3 degrees, float seconds, RotateMode mode = RotateMode::Fast);
Tween Scale(Transform& transform, Vector3 goal, float seconds);

/// The alpha of a canvas group, or of anything with a colour.
template <class Target>
Tween Fade(Target& target, float alpha, float seconds)
{
    if constexpr (requires { target.Alpha(); })
        return To(PropertyOf<&Target::Alpha, &Target::SetAlpha>(target), alpha, seconds);
    else
        return To(AlphaOf(ColorOf(target)), alpha, seconds);
}
}
}
