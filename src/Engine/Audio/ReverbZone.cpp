#include "Engine/Audio/ReverbZone.h"

#include "Engine/Scene/Transform.h"

namespace Engine
{
DESCRIBE_TYPE(ReverbZone, Component, FIELD(_minDistance), FIELD(_maxDistance), FIELD_AS(_reverb.Level, "Level"),
              FIELD_AS(_reverb.DecaySeconds, "DecaySeconds"));

namespace
{
constinit std::vector<ReverbZone*> running;
}

Reverb ReverbZone::At(Vector3 position)
{
    Reverb strongest;
    for (const ReverbZone* zone : running)
    {
        const float distance = Distance(position, zone->GetTransform().Position());
        if (distance > zone->_maxDistance)
            continue;
        const float level =
            zone->_reverb.Level * (1 - Math::InverseLerp(zone->_minDistance, zone->_maxDistance, distance));
        if (level > strongest.Level)
            strongest = {level, zone->_reverb.DecaySeconds};
    }
    return strongest;
}

void ReverbZone::OnEnabled()
{
    running.push_back(this);
}
void ReverbZone::OnDisabled()
{
    std::erase(running, this);
}
}
