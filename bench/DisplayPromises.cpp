#include "Client/UI/Hud/WorldUiProvider.h"
#include "Engine/Input/Input.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Scene/Scene.h"
#include "GameTime.h"
#include "Promise.h"
#include "WholeGame.h"

#include <unordered_set>

namespace
{
using namespace Game;

constexpr int RideFrames = 1200;

/// The whole game, with a player who is alone and rides in circles.
class Ride
{
public:
    Ride()
    {
        Display = &Scene::FindAnywhere<WorldUiProvider>(Inactive::Include)->GetSceneObject();
        Input::Send::Press("Up");
        Input::Send::Press("Left");
        for (int frame = 0; frame < RideFrames / 10; ++frame)
            TimeOneFrame();
    }

    /// In milliseconds, up to the triangles of the interface.
    double TimeOneFrame() const
    {
        return _time.MillisecondsOf([] {
            Loop::RunFrame(Bench::WholeGame::FrameSeconds);
            benchmark::DoNotOptimize(OverlaySource::CollectAll());
        });
    }

    Ref<SceneObject> Display;

private:
    const Bench::GameTime _time;
    const Bench::WholeGame _game{0};
};

/// It is shown and hidden in turns, so that both halves meet the same ride. The keys work either way.
double MillisecondsAddedToAFrame()
{
    constexpr int FramesInATurn = 30;
    const Ride ride;
    double added = 0;
    for (int frame = 0; frame < RideFrames; ++frame)
    {
        const bool isShown = frame / FramesInATurn % 2 == 0;
        ride.Display->SetActive(isShown);
        added += ride.TimeOneFrame() * (isShown ? 1 : -1);
    }
    return added / (RideFrames / 2);
}

double ObjectsMadeWhileRiding()
{
    const Ride ride;
    std::unordered_set<Ref<Transform>> seen;
    const auto countNew = [&] {
        const auto present = Scene::FindAllAnywhere<UiRect>(Inactive::Include);
        return std::ranges::count_if(present,
                                     [&](const auto& rect) { return seen.insert(&rect->GetTransform()).second; });
    };
    // Once before, in which the pools get what a coin on the way needs.
    for (int frame = 0; frame < RideFrames; ++frame)
        ride.TimeOneFrame();
    countNew();
    double made = 0;
    for (int frame = 0; frame < RideFrames; ++frame)
    {
        ride.TimeOneFrame();
        made += static_cast<double>(countNew());
    }
    return made;
}

const auto added =
    Bench::Promise::Amount("Display: added to a frame while riding", MillisecondsAddedToAFrame, 0.3, "ms");
const auto made = Bench::Promise::Amount("Display: objects made while riding", ObjectsMadeWhileRiding, 0, "");
}
