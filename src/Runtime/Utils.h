#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game::Utils
{
/// Goes from `from` to `to` in `duration` seconds of real time, one value a frame from the next frame on, and completes
/// at the first value closer to `to` than `tolerance`. It starts now, and ends early when nobody listens.
Observable<float> Fade(float from, float to, float duration, float tolerance);

/// A level of 0..1 in decibels, from -80 to 0.
float GetLogValueForMixer(float value);

/// Where `x` lies in the range, 0..1. From an empty range on it is 1.
float GetNormalizedPercentFromRange(float x, float minThresholdRange, float maxThresholdRange);

/// Lets a handler of two derived types be called with their bases; an argument of another type throws `std::bad_cast`.
template <class T0, class T1, class P0, class P1>
std::function<void(T0&, T1&)> CreateAction(void (*method)(P0&, P1&))
{
    return [method](T0& first, T1& second) { method(dynamic_cast<P0&>(first), dynamic_cast<P1&>(second)); };
}

/// Lets a member function of two derived types be called with their bases; `target` must outlive the action.
template <class T0, class T1, class Target, class P0, class P1>
std::function<void(T0&, T1&)> CreateAction(void (Target::*method)(P0&, P1&), std::type_identity_t<Target>& target)
{
    return [method, &target](T0& first, T1& second) {
        (target.*method)(dynamic_cast<P0&>(first), dynamic_cast<P1&>(second));
    };
}
}
