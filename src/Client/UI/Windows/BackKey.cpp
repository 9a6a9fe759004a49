#include "Client/UI/Windows/BackKey.h"

#include "Engine/Base/Loop.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/ReactiveCommand.h"

#include <map>

namespace Game::BackKey
{
namespace
{
std::map<Level, ReactiveCommand<>, std::greater<>> topDown;

void ReadKey()
{
    const auto uppermost =
        std::ranges::find_if(topDown, [](const auto& level) { return level.second.SubscriberCount() > 0; });
    if (uppermost != topDown.end() && Input::WasPressed("Cancel"))
        uppermost->second.Execute();
}
}

Observable<> Pressed(Level level)
{
    static const LoopHook hook(Phase::FrameStreams, ReadKey);
    return topDown[level];
}
}
