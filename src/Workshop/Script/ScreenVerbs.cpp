// The steps that wait and look.

#include "Engine/Base/Loop.h"
#include "Engine/Rendering/Renderer.h"
#include "Workshop/Script/ScriptPlayer.h"
#include "Workshop/Script/Sight.h"

namespace Game
{
namespace
{
// The caller takes any time limit off the text first, so that what remains after an optional `no`
// is the name alone. The name is parsed here, which makes a malformed one fail while the script is
// read and not in the middle of play.
Verb::Action ReadLook(StepText& text, float timeLimit)
{
    const bool mustBeGone = text.TakeIf("no");
    return [=, name = ObjectName(text.TakeRest())](ScriptPlayer& player) {
        player.Await(timeLimit, [&] {
            if (mustBeGone)
                return Sight::IsGone(name) ? "" : name.ToText() + " is still there";
            return Sight::IsShown(name) ? "" : name.ToText() + " is not shown";
        });
    };
}

const Verb waitFor("wait",
                   [](StepText& text) { return ReadLook(text, text.TakeTimeLimit(ScriptPlayer::UsualTimeLimit)); });

// With a limit of 0, Await asks once and fails at once with the bare reason.
const Verb expect("expect", [](StepText& text) { return ReadLook(text, 0); });

const Verb pass("pass", [](StepText& text) -> Verb::Action {
    return [seconds = text.TakeNumber()](ScriptPlayer& player) { player.Pass(seconds); };
});

const Verb shot("shot", [](StepText& text) -> Verb::Action {
    return [file = text.TakeRest()](ScriptPlayer& player) { Renderer::SavePicture(player.PathOf(file)); };
});

const Verb quit("quit", [](StepText&) -> Verb::Action { return [](ScriptPlayer&) { Loop::RequestQuit(); }; });
}
}
