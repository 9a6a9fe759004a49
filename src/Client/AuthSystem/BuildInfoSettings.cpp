/*
 * Loads the build's settings and keeps the version code in step with the chosen server
 * environment.
 */
#include "Client/AuthSystem/BuildInfoSettings.h"

#include "Engine/Base/Text.h"
#include "Engine/Scene/Catalogue.h"

namespace Game
{
using namespace Engine;

DESCRIBE_TYPE(BuildInfoSettings, Asset, FIELD(BundleVersionCode), FIELD(Environment), FIELD(AuthUrls),
              FIELD(AndroidUpdateURL), FIELD(World));

Ref<BuildInfoSettings> BuildInfoSettings::LoadInstance()
{
    return Catalogue::Contains(AssetPath) ? Catalogue::Get<BuildInfoSettings>(AssetPath) : nullptr;
}

void BuildInfoSettings::SetServerEnvironment(ServerEnvironment environment)
{
    constexpr int32_t FirstVersionCode = 10100;
    constexpr int32_t CodesPerEnvironment = 100;
    // Relies on the order of the enum: `Prod` gives 10100, `Test` 10200 and `Dev` 10300. `Custom`
    // falls outside the range and keeps the code already set.
    if (environment >= ServerEnvironment::Prod && environment <= ServerEnvironment::Dev)
        BundleVersionCode = FirstVersionCode + CodesPerEnvironment * static_cast<int32_t>(environment);
    Environment = environment;
}

std::string BuildInfoSettings::ServerEnvironmentText() const
{
    return Text::ToLower(EnumText(Environment));
}
}
