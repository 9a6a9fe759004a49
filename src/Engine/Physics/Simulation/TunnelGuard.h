#pragma once

namespace Engine::Simulation
{
class BodyState;

/// Called after a dynamic body has moved. If it went into or through something on the way, it is taken back to that
/// surface and slides along it for the rest of the step. It keeps its velocity: the next step has a real contact.
void GuardAgainstTunnelling(BodyState& body);
}
