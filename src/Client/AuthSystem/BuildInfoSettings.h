#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Build/BuildInfo.h"

namespace Game
{
enum class ServerEnvironment : int32_t
{
    Prod = 0,
    Test = 1,
    Dev = 2,
    Custom = 3,
};
DESCRIBE_ENUM(ServerEnvironment, Prod, Test, Dev, Custom)

/// Which servers a build is made for.
class BuildInfoSettings : public Engine::Asset
{
    OBJECT_TYPE(BuildInfoSettings)

    static constexpr const char* AssetPath = "settings/BuildInfoSettings";

    /// None if the build has no such asset.
    static Engine::Ref<BuildInfoSettings> LoadInstance();

    /// Each but `Custom` brings its own version code.
    void SetServerEnvironment(ServerEnvironment environment);
    /// In lower case.
    std::string ServerEnvironmentText() const;
    std::string WorldSceneAddress() const { return "Worlds/" + World; }

    int32_t BundleVersionCode = 0;
    ServerEnvironment Environment = ServerEnvironment::Prod;
    /// Each ends with a slash. With none, the game plays in a local realm of its own.
    std::vector<std::string> AuthUrls;
    /// Where a player whose build is too old finds the new one.
    std::string AndroidUpdateURL;
    /// Where the player rides: a scene of "scenes/Worlds".
    std::string World = "Varnholt";
    /// Without it, this client puts neither cars nor pedestrians on the streets.
    bool HasTraffic = true;
    /// Brings the window of cheats and readings.
    bool HasDebugWindow = false;
    /// The status window also tells of errors that the game goes on after. Players never see those.
    bool ShowsEveryError = BuildInfo::IsDebugBuild;

    /// Set by the program, since the client knows no realm. Gives the sign-in address, or throws with the reason.
    std::function<std::string()> StartLocalRealm;
};
}
