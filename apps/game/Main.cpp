#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Engine/Base/Text.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Host/Host.h"
#include "LocalRealm/Realm.h"

using namespace Engine;
using namespace Game;

namespace
{
constexpr int DefaultRiders = 10;

const CommandLineOption freshOption("--fresh", "", "forget all progress in the local realm and begin anew");
const CommandLineOption ridersOption("--riders", "N", "scripted riders in the local realm's room, up to 15 (10)");
const CommandLineOption serverOption("--server", "URL", "sign in there instead of playing in a local realm");

void ChooseServers(std::optional<LocalRealm::Realm>& realm)
{
    BuildInfoSettings& settings = *BuildInfoSettings::LoadInstance();
    if (const std::optional<std::string>& url = serverOption.Value())
        settings.AuthUrls = {url->ends_with('/') ? *url : *url + '/'};

    settings.StartLocalRealm = [&realm] {
        LocalRealm::RealmOptions options = LocalRealm::RealmOptions::ForThisUser();
        options.IsFresh = freshOption.IsGiven();
        options.Rooms.Riders = Text::ParseInt(ridersOption.Value().value_or("")).value_or(DefaultRiders);
        return realm.emplace(options).AuthUrl();
    };
}
}

int main(int argumentCount, char** arguments)
{
    std::optional<LocalRealm::Realm> realm;
    const Host::Program program{
        .Title = "Varnholt", .DataName = "varnholt", .DefaultScene = "Boot", .Prepare = [&] { ChooseServers(realm); }};
    return Host::Run(program, argumentCount, arguments);
}
