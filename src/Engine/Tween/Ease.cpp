#include "Engine/Tween/Ease.h"

#include "Engine/Base/Math.h"

#include <iterator>

namespace Engine
{
namespace
{
// Each family is given by its "in" form.

float Linear(float t)
{
    return t;
}
float Sine(float t)
{
    return 1 - std::sin((1 - t) * (Math::Pi / 2));
}
float Quad(float t)
{
    return t * t;
}
float Cubic(float t)
{
    return t * t * t;
}
float Quart(float t)
{
    return Quad(Quad(t));
}
float Quint(float t)
{
    return Quart(t) * t;
}
float Expo(float t)
{
    return (std::exp2(10 * t) - 1) / 1023;
}
float Circ(float t)
{
    return 1 - std::sqrt(1 - t * t);
}

float Elastic(float t)
{
    constexpr float Period = 0.3f;
    return Expo(t) * std::cos((1 - t) * (2 * Math::Pi / Period));
}

float Back(float t)
{
    constexpr float TenPercentOvershoot = 1.70158f;
    return t * t * (t + TenPercentOvershoot * (t - 1));
}

/// A ball whose every hop lasts twice as long as the one before; it ends at the top of the fourth.
float Bounce(float t)
{
    constexpr float FirstHalfHop = 1.0f / 8;
    float time = t * (14 * FirstHalfHop + 1);
    float halfHop = FirstHalfHop;
    for (; time > 2 * halfHop; halfHop *= 2)
        time -= 2 * halfHop;
    return Quad(halfHop) - Quad(time - halfHop);
}

/// Half a turn of a cosine, to a millionth: the library's takes longer than all else that a tween does in a frame.
float InOutSine(float t)
{
    const float middle = t * (1 - t);
    return t * t * (3 - 2 * t) + middle * middle * (t - 0.5f) * (1.06415f + 0.273717f * middle);
}

float Zero(float t)
{
    return t > 0 ? 1 : 0;
}

template <EaseFunction In>
float Out(float t)
{
    return 1 - In(1 - t);
}

template <EaseFunction In>
float InOut(float t)
{
    return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

template <EaseFunction Pass>
float Flash(float t)
{
    return Pass(Math::PingPong(3 * t, 1));
}

constexpr EaseFunction Functions[] = {
    Out<Quad>,    Linear,         Sine,          Out<Sine>,   InOutSine,        Quad,
    Out<Quad>,    InOut<Quad>,    Cubic,         Out<Cubic>,  InOut<Cubic>,     Quart,
    Out<Quart>,   InOut<Quart>,   Quint,         Out<Quint>,  InOut<Quint>,     Expo,
    Out<Expo>,    InOut<Expo>,    Circ,          Out<Circ>,   InOut<Circ>,      Elastic,
    Out<Elastic>, InOut<Elastic>, Back,          Out<Back>,   InOut<Back>,      Bounce,
    Out<Bounce>,  InOut<Bounce>,  Flash<Linear>, Flash<Quad>, Flash<Out<Quad>>, Flash<InOut<Quad>>,
    Zero,         Linear,
};
static_assert(std::size(Functions) == static_cast<size_t>(Ease::CustomCurve) + 1);
}

EaseFunction FunctionOf(Ease ease)
{
    const auto index = static_cast<size_t>(ease);
    return Functions[index < std::size(Functions) ? index : 0];
}
}
