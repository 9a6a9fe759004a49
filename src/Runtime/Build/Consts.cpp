#include "Runtime/Build/Consts.h"

#include "Engine/Base/Paths.h"

namespace Game
{
std::string Consts::GetShippedContentPath(const std::string& relativePath)
{
    return Paths::Asset(relativePath);
}
}
