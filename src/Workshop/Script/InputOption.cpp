/*
 * Turns the value of `--input` into a callable for the host. The steps are parsed as soon as the
 * option is read, so a step that makes no sense throws before there is anything to play.
 */
#include "Workshop/Script/InputOption.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Host/CommandLine.h"
#include "Workshop/Script/ScriptPlayer.h"

namespace Game
{
namespace
{
const CommandLineOption inputOption("--input", "STEPS",
                                    "play these steps, or those of @FILE: \"ride out; hold Up 3; shot a.png\"");

Script ReadScript(const std::string& text)
{
    if (!text.starts_with('@'))
        return Script(text);
    if (const std::optional<std::string> steps = Files::Read(text.substr(1)))
        return Script(*steps);
    throw std::invalid_argument(Format("--input cannot read the file \"{0}\"", text.substr(1)));
}
}

Host::Script ReadInputOption()
{
    if (!inputOption.IsGiven())
        return nullptr;
    // The closure owns the parsed script; the player is only made once the host passes in its way
    // to run a frame.
    return [script = ReadScript(*inputOption.Value())](const std::function<void()>& runFrame) {
        ScriptPlayer({.RunFrame = runFrame, .FailurePicture = Paths::UserData() + "/failed-step.png"}).Play(script);
    };
}
}
