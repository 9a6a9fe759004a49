/*
 * Makes the ready-to-use tweens by pairing a property with the track that changes it. The track
 * reads the start value in `Begin`, where a relative goal becomes absolute, and `Show` blends from
 * there for any progress, even outside 0..1. `StartTrack` takes the property's owner along, so
 * that the tween ends with the object it changes. Position and scale tweens of a transform use
 * `TransformVector`, the others a `TweenProperty`.
 */
#include "Engine/Tween/Tweens.h"

#include "Engine/Scene/Transform.h"
#include "Engine/Tween/Timeline.h"

namespace Engine::Tweens
{
namespace
{
template <class T>
T Blend(T from, T to, float progress)
{
    // Not clamped: from 0 to 10, progress 1.5 gives 15, which overshooting eases and incremental
    // loops need.
    return from + (to - from) * progress;
}

int Blend(int from, int to, float progress)
{
    // In double, because the difference of two ints may not fit an int and a float cannot hold
    // every large int. Rounded rather than cut off: from 0 to 10, progress 0.26 gives 3.
    return Math::RoundToInt(from + (static_cast<double>(to) - from) * progress);
}

template <class T, class Property = TweenProperty<T>>
class ValueTrack final : public TweenTrack
{
public:
    // `Property` may be any type with `Get`, `Set` and, for `StartTrack`, an `Owner`.
    ValueTrack(Property property, T goal) : _goal(goal), _property(std::move(property)) {}

    void Begin(bool isRelative) override
    {
        _start = _property.Get();
        // From here on `_goal` is absolute. A second call would add the start again, but
        // `Timeline::Begin` makes only one.
        if (isRelative)
            _goal = _start + _goal;
    }

    // The goal itself is set at exactly 1, because the blend may miss it by a rounding error.
    void Show(float progress) override { _property.Set(progress == 1 ? _goal : Blend(_start, _goal, progress)); }

private:
    T _start{};
    T _goal;
    Property _property;
};

/// Stands in for a `TweenProperty` in the commonest tweens and spares them an indirect call in every frame.
template <auto Getter, auto Setter>
struct TransformVector
{
    static Tween To(Transform& transform, Vector3 goal, float seconds)
    {
        return StartTrack<ValueTrack<Vector3, TransformVector>>(seconds, TransformVector{&transform}, goal);
    }

    // The dereference binds tighter than `.*`, so this calls the getter on the transform that
    // `Owner` refers to.
    Vector3 Get() const { return (*Owner.*Getter)(); }
    void Set(Vector3 value) const { (*Owner.*Setter)(value); }

    // `StartTrack` reads it under this name to make the transform the tween's owner. The timeline
    // checks that owner before each advance, so `Get` and `Set` are not reached from there once
    // the transform is destroyed.
    Ref<Transform> Owner;
};

// Turns a rotation in one of several ways, chosen by the mode; the angles are a goal in some and
// an amount to add in others.
class RotationTrack final : public TweenTrack
{
public:
    RotationTrack(TweenProperty<Quaternion> property, Vector3 degrees, RotateMode mode)
        : _property(std::move(property)), _degrees(degrees), _mode(mode)
    {
    }

    void Begin(bool isRelative) override
    {
        _start = _property.Get();
        _startDegrees = _start.ToEuler();
        // The two axis modes add to the start anyway, so the flag changes nothing for them.
        if (isRelative && (_mode == RotateMode::Fast || _mode == RotateMode::FastBeyond360))
        {
            _degrees += _startDegrees;
            // The sum may exceed a full turn, which only a blend of angles keeps: from 30 degrees,
            // a relative 400 runs on to 430 instead of heading straight for the equal orientation
            // at 70.
            _mode = RotateMode::FastBeyond360;
        }
    }

    void Show(float progress) override { _property.Set(RotationAt(progress)); }

private:
    Quaternion RotationAt(float progress) const
    {
        switch (_mode)
        {
        // Blends the angles themselves, so going from 0 to 720 degrees passes 360 halfway and
        // makes two turns.
        case RotateMode::FastBeyond360: return Quaternion::FromEuler(Blend(_startDegrees, _degrees, progress));
        // The order of the factors decides about the axes: an added turn on the left uses the
        // fixed ones, on the right those of the start rotation.
        case RotateMode::WorldAxisAdd: return Quaternion::FromEuler(_degrees * progress) * _start;
        case RotateMode::LocalAxisAdd: return _start * Quaternion::FromEuler(_degrees * progress);
        default: return SlerpUnclamped(_start, Quaternion::FromEuler(_degrees), progress);
        }
    }

    TweenProperty<Quaternion> _property;
    Quaternion _start;
    Vector3 _startDegrees;
    Vector3 _degrees;
    RotateMode _mode;
};
}

TweenProperty<Vector3> PositionOf(Transform& transform)
{
    return PropertyOf<&Transform::Position, &Transform::SetPosition>(transform);
}
TweenProperty<Quaternion> RotationOf(Transform& transform)
{
    return PropertyOf<&Transform::Rotation, &Transform::SetRotation>(transform);
}
TweenProperty<Vector3> LocalPositionOf(Transform& transform)
{
    return PropertyOf<&Transform::LocalPosition, &Transform::SetLocalPosition>(transform);
}
TweenProperty<Quaternion> LocalRotationOf(Transform& transform)
{
    return PropertyOf<&Transform::LocalRotation, &Transform::SetLocalRotation>(transform);
}
TweenProperty<Vector3> ScaleOf(Transform& transform)
{
    return PropertyOf<&Transform::LocalScale, &Transform::SetLocalScale>(transform);
}

TweenProperty<float> AlphaOf(TweenProperty<Color> color)
{
    // The color is read anew for every write, so changes that others make to its other channels
    // meanwhile are kept. The owner is passed on, so the tween still ends with the object behind
    // the color.
    return {[color] { return color.Get().A; }, [color](float alpha) { color.Set(color.Get().WithAlpha(alpha)); },
            color.Owner};
}

Tween To(TweenProperty<float> property, float goal, float seconds)
{
    return StartTrack<ValueTrack<float>>(seconds, std::move(property), goal);
}
Tween To(TweenProperty<int> property, int goal, float seconds)
{
    return StartTrack<ValueTrack<int>>(seconds, std::move(property), goal);
}
Tween To(TweenProperty<Vector2> property, Vector2 goal, float seconds)
{
    return StartTrack<ValueTrack<Vector2>>(seconds, std::move(property), goal);
}
Tween To(TweenProperty<Vector3> property, Vector3 goal, float seconds)
{
    return StartTrack<ValueTrack<Vector3>>(seconds, std::move(property), goal);
}
Tween To(TweenProperty<Color> property, Color goal, float seconds)
{
    return StartTrack<ValueTrack<Color>>(seconds, std::move(property), goal);
}
Tween To(TweenProperty<Quaternion> property, Vector3 degrees, float seconds, RotateMode mode)
{
    return StartTrack<RotationTrack>(seconds, std::move(property), degrees, mode);
}

Tween Between(float from, float to, float seconds, std::function<void(float)> show)
{
    // The getter returns a constant, so the start does not depend on when the tween begins. No
    // owner is named, so the tween outlives whatever `show` refers to unless `SetOwner` is called
    // or it is killed in time.
    return To(TweenProperty<float>{[from] { return from; }, std::move(show)}, to, seconds);
}

Tween Move(Transform& transform, Vector3 goal, float seconds)
{
    return TransformVector<&Transform::Position, &Transform::SetPosition>::To(transform, goal, seconds);
}
Tween Rotate(Transform& transform, Vector3 degrees, float seconds, RotateMode mode)
{
    return To(RotationOf(transform), degrees, seconds, mode);
}
Tween MoveLocal(Transform& transform, Vector3 goal, float seconds)
{
    return TransformVector<&Transform::LocalPosition, &Transform::SetLocalPosition>::To(transform, goal, seconds);
}
Tween RotateLocal(Transform& transform, Vector3 degrees, float seconds, RotateMode mode)
{
    // Works on the local rotation, so with `WorldAxisAdd` the fixed axes are those of the parent.
    return To(LocalRotationOf(transform), degrees, seconds, mode);
}
Tween Scale(Transform& transform, Vector3 goal, float seconds)
{
    // The goal is a scale to reach, not a factor. Made relative, it is added: a start of 2 and a
    // goal of 3 end at 5.
    return TransformVector<&Transform::LocalScale, &Transform::SetLocalScale>::To(transform, goal, seconds);
}
}
