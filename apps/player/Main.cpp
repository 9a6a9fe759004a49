/*
 * Runs one player command from the shell against a realm and prints the resulting state. `main`
 * strips the leading options and checks the rest with `IsCommand`; `Run` then opens a session, on
 * a realm of its own if no address was given.
 */
#include "Commands.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Paths.h"
#include "LocalRealm/Realm.h"
#include "Session.h"

#include <cstdio>

using namespace Game;

namespace
{
constexpr const char* Usage = R"(Acts as this device's player, and shows the state afterwards.

  player [--realm URL] [--data FOLDER] COMMAND

  --realm URL             a running realm; otherwise one is started on the user's saved game
  --data FOLDER           in place of the user's data folder

)";

void Run(std::string authUrl, std::span<const std::string> command)
{
    // Declared before the session, so that it is destroyed after it and the session never outlasts
    // the realm it talks to.
    std::optional<LocalRealm::Realm> ownRealm;
    if (authUrl.empty())
        authUrl = ownRealm.emplace(LocalRealm::RealmOptions::ForThisUser()).AuthUrl();
    Session session(authUrl);
    RunCommand(session, command);
    std::fputs(DescribePlayer(session).c_str(), stdout);
}
}

int main(int count, char** arguments)
{
    Paths::SetUserData(Paths::DefaultUserData("varnholt"));
    // Owns the strings; `words` is only a view that moves forward over them.
    const std::vector<std::string> all(arguments + 1, arguments + count);
    std::span<const std::string> words = all;
    std::string authUrl;
    // Options come in pairs ahead of the command. A lone `--realm` ends the loop and is then
    // rejected as a command.
    for (; words.size() >= 2 && (words[0] == "--realm" || words[0] == "--data"); words = words.subspan(2))
    {
        if (words[0] == "--realm")
            authUrl = words[1];
        else
            Paths::SetUserData(words[1]);
    }
    if (!IsCommand(words))
    {
        std::fprintf(stderr, "%s%s", Usage, DescribeCommands().c_str());
        return 2;
    }

    int status = 0;
    try
    {
        Run(authUrl, words);
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        status = 1;
    }
    Loop::Reset();
    return status;
}
