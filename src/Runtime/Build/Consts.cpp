#include "Runtime/Build/Consts.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"

namespace Game
{
std::string Consts::GetShippedContentPath(const std::string& relativePath)
{
    // What is not among the assets is made by the build, which puts it beside the programs.
    const std::string asset = Paths::Asset(relativePath);
    return Files::Exists(asset) ? asset : Paths::Program() + "/" + relativePath;
}
}
