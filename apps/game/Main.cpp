#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Host/Host.h"
#include "Engine/Net/Url.h"
#include "LocalRealm/Realm.h"

using namespace Engine;
using namespace Game;

namespace
{
constexpr int DefaultRiders = 10;

const CommandLineOption freshOption("--fresh", "", "forget all progress in the local realm and begin anew");
const CommandLineOption ridersOption("--riders", "N", "scripted riders in the local realm's room, up to 15 (10)");
const CommandLineOption serverOption("--server", "URL", "sign in there instead of playing in a local realm");

int ReadRiders()
{
    constexpr int Most = LocalRealm::RoomOptions::MaxRiders;
    const std::optional<std::string>& text = ridersOption.Value();
    const int riders = text ? Text::ParseInt(*text).value_or(-1) : DefaultRiders;
    if (riders < 0 || riders > Most)
        throw std::invalid_argument(Format("--riders expected a number from 0 to {0}, got \"{1}\"", Most, *text));
    return riders;
}

void UseServer(const std::string& address)
{
    const std::optional<Url> url = Url::Parse(address);
    if (!url || (url->Scheme != "http" && url->Scheme != "https"))
        throw std::invalid_argument(
            Format("--server expected an address like http://127.0.0.1:7350, got \"{0}\"", address));
    BuildInfoSettings::LoadInstance()->AuthUrls = {address.ends_with('/') ? address : address + '/'};
}

void ChooseServers(std::optional<LocalRealm::Realm>& realm)
{
    const int riders = ReadRiders();
    if (serverOption.IsGiven())
        UseServer(*serverOption.Value());

    BuildInfoSettings::LoadInstance()->StartLocalRealm = [&realm, riders] {
        LocalRealm::RealmOptions options = LocalRealm::RealmOptions::ForThisUser();
        options.IsFresh = freshOption.IsGiven();
        options.Rooms.Riders = riders;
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
