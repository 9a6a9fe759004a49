// Builds the navigation mesh of a scene and stores it beside the scene, so that the game need not build it at load.

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Scene/Scene.h"

#include <cstdio>

using namespace Engine;

namespace
{
void Bake(const std::string& scene)
{
    Scene::LoadNow(scene); // never activated, so none of the game runs
    const std::vector<Ref<NavigationArea>> areas = Scene::FindAllAnywhere<NavigationArea>(Inactive::Include);
    if (areas.size() != 1)
        throw AssetError(Format("Expected one NavigationArea in the scene {0}, found {1}", scene, areas.size()));

    const std::string address = "scenes/" + scene + ".Ways";
    const std::string bytes = areas[0]->Build()->ToBytes();
    Files::Write(Paths::Asset(address + ".nav"), bytes);
    LogSink::Info(Format(R"(Wrote {0:N0} bytes to assets/{1}.nav; the area uses them if it says "Stored": "{1}")",
                         bytes.size(), address));
}
}

int main(int count, char** arguments)
{
    if (count != 2 || arguments[1][0] == '-')
    {
        std::fputs("Usage: navbake SCENE    stores the navigation mesh of a scene of assets/scenes beside it\n",
                   stderr);
        return 2;
    }
    LogSink::Guard([&] { Bake(arguments[1]); });
    Loop::Reset();
    return LogSink::ErrorCount() == 0 ? 0 : 1;
}
