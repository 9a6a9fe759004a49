#pragma once

#include "Client/UI/TweenKit/ConfigurableTweenGroupElement.h"

namespace Game
{
/// A move to a point, or to where another object is when the tween is made.
class TweenMove : public ConfigurableTweenGroupElement
{
    RECORD(TweenMove)

    void SetEndValue(Vector3 point) { _endValueV3 = point; }

protected:
    Vector3 EndPoint() const;
    virtual Vector3 PlaceOf(SceneObject& other) const { return other.GetTransform().Position(); }

    bool _takeEndPosFromTransform = false;

private:
    Vector3 _endValueV3;
    Ref<SceneObject> _endValueTransform;
};

class TweenTransformMove final : public TweenMove
{
    OBJECT_TYPE(TweenTransformMove)

private:
    Tween InstantiateTween(SceneObject& target) override;
    bool IsRelative() const override { return _isRelative && !_takeEndPosFromTransform; }

    bool _isRelative = false;
    bool _localMove = false;
};

/// Moves the anchored position; a canvas has no depth to move in.
class TweenUiMove final : public TweenMove
{
    OBJECT_TYPE(TweenUiMove)

private:
    Tween InstantiateTween(SceneObject& target) override;
    Vector3 PlaceOf(SceneObject& other) const override;
};

class TweenRigidbodyMove final : public TweenMove
{
    OBJECT_TYPE(TweenRigidbodyMove)

private:
    Tween InstantiateTween(SceneObject& target) override;
};
}
