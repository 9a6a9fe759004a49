/*
 * Runs the engine's host on the `Bots` scene with the user's own words plus `--headless`, so that
 * nobody has to type that switch.
 */
#include "Engine/Host/CommandLine.h"
#include "Engine/Host/Host.h"

#include <string>
#include <vector>

using namespace Engine;

namespace
{
// The scene reads their values itself.
const CommandLineOption countOption("-botsCount", "N", "how many bots (30)");
const CommandLineOption authOption("-authUrl", "URL", "ask there where the rooms are, as the game does");
const CommandLineOption addressOption("-orleansServerIP", "IP", "or name the server of the rooms (127.0.0.1)");
const CommandLineOption streamOption("-realtimePort", "N", "with its port for streams (8033)");
const CommandLineOption requestOption("-realtimeWWWPort", "N", "and that for requests (8022)");
const CommandLineOption roomOption("-roomId", "ID", "is logged");
}

int main(int argumentCount, char** arguments)
{
    // The words are copied because one has to be added at the end. The vector holds bare pointers,
    // so `headless` must stay alive and unchanged until `Run` returns. Two words typed by the user
    // make a count of 4: program, two words, switch.
    std::vector<char*> words(arguments, arguments + argumentCount);
    std::string headless = "--headless";
    words.push_back(headless.data());
    const Host::Program program{.Title = "Fills the rooms of a realm with bots, until it is interrupted",
                                .DataName = "varnholt-bots",
                                .DefaultScene = "Bots"};
    return Host::Run(program, static_cast<int>(words.size()), words.data());
}
