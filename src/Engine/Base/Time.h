#pragma once

#include <cstdint>

/// The clocks of the main loop, in seconds. They move only in `Loop::RunFrame`.
namespace Engine::Time
{
constexpr float DefaultPhysicsStep = 0.02f;
/// The length of a physics step; it changes only through `SetPhysicsStep`.
extern const float& PhysicsStep;
/// Counts from the next step on. No step is shorter than a millisecond.
void SetPhysicsStep(float seconds);

/// Game time since the start; inside a physics step, the time of that step.
double Now();
/// Game time of this frame, 0 when time stands still; inside a physics step, the step's length.
float Delta();

/// Real time since the start, as of the beginning of this frame.
double RealNow();
float UnscaledDelta();

/// Game seconds per real second. At 0 no physics step runs, and frames go on.
float Scale();
void SetScale(float scale);

int64_t FrameCount();
bool IsInPhysicsStep();
/// How far game time is past the last physics step, 0..1.
float PhysicsStepFraction();
}
