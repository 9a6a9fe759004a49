#pragma once

#include "Engine/Scene/Asset.h"
#include "MetaNetwork/MetaLinkSettings.h"

namespace Game
{
/// How patient a build is with its meta server. The shipped one is "settings/EnvironmentData".
class EnvironmentData : public Engine::Asset
{
    OBJECT_TYPE(EnvironmentData)

    MetaLinkSettings MetaLink;
};
}
