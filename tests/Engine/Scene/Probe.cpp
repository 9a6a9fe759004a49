/*
 * Describes the fields of both types and gives the probe's callbacks their common body: write down
 * first, then run the test's action.
 */
#include "Engine/Scene/Probe.h"

using namespace Engine;

namespace Testing
{
DESCRIBE_TYPE(ProbeSettings, Asset, FIELD(Level), FIELD(Next), FIELD(User));
DESCRIBE_TYPE(Probe, Component, FIELD(Number), FIELD(Partner), FIELD(Others), FIELD(Settings));

void Probe::Hear(const std::string& callback)
{
    _heard += (_heard.empty() ? "" : " ") + GetSceneObject().Name() + "." + callback;
    // Looks before indexing, since indexing would add an empty function and calling that throws.
    if (Inside.contains(callback))
        Inside[callback]();
}
}
