/*
 * Finds out what pictures of the city cost: the most triangles and draw calls, the processor time
 * compared with the Village, and the wait at one quality compared with another. Tour runs the
 * whole game in this process and calls a `look` function with the player's pose, on a ride or at
 * places spread over the city. Worst only builds draw lists there, while SecondsOfPicture and
 * PictureOver really draw into an offscreen context. MillisecondsOnARide instead runs the game in
 * a window and reads the time from its log.
 */
#include "CityGenerator/Checking/CityPictures.h"
#include "Client/City/ZeltGraph.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Device/OffscreenContext.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Scene/Scene.h"
#include "GameRun.h"
#include "Promise.h"
#include "WholeGame.h"
#include "Workshop/Script/RideVerbs.h"
#include "Workshop/Script/SteeringRider.h"

#include <cstdio>
#include <epoxy/gl.h>

namespace
{
using namespace Game;

/// The whole game at the medium preset, with the player on the way through a world.
class Tour
{
public:
    explicit Tour(const std::string& world) : _game(Riders, world)
    {
        _game.World().Client.LocalDataStorage->Settings.GraphicSettings.SetValue({GraphicSettingsType::Medium});
    }

    /// Steers from spot to spot through the traffic, and looks at every frame.
    void Ride(const std::vector<std::string>& spots, const std::function<void(const CityPose&)>& look)
    {
        // Five minutes of game time, not of real time. With frames of 0.02 s it would be 15,000 of
        // them.
        constexpr int MostFrames = 300 / Bench::WholeGame::FrameSeconds;
        for (const std::string& spot : spots)
        {
            SteeringRider rider({.Goal = Scene::FindAnywhere<CitySpots>()->Spots.At(spot).Position, .Stops = false});
            // The rider steers before each frame and says when the goal is reached, which ends the
            // loop without another frame. The next spot goes on from there.
            for (int frame = 0; !rider.Ride(OwnBike()); ++frame)
            {
                if (frame == MostFrames)
                    throw std::runtime_error("Expected the rider to reach " + spot + " within five minutes");
                Loop::RunFrame(Bench::WholeGame::FrameSeconds);
                look({OwnBike().Rigidbody().Position(), OwnBike().Rigidbody().Rotation().ToEuler().Y});
            }
        }
    }

    /// Sets the player down on lanes all over it, and stays until sectors, traffic and camera have caught up.
    void Visit(int places, const std::function<void(const CityPose&)>& look)
    {
        // Each place costs this many frames before its single look, so 200 places take 18,000.
        constexpr int FramesToArrive = 90;
        for (const CityPose& place : CityGenerator::SpreadViews(_game.World().City.Graph->GetSceneObject(), places))
        {
            _game.World().Riding.LocalPlayer->Reset(place.Position, place.Rotation(), "custom_respawn");
            for (int frame = 0; frame < FramesToArrive; ++frame)
                Loop::RunFrame(Bench::WholeGame::FrameSeconds);
            look(place);
        }
    }

private:
    static constexpr int Riders = 8;

    // Declared ahead of the game, so that the simulated clock is there before the game is built
    // and until after it is gone.
    SimulatedClock _clock{SimulatedClock::UsualDate};
    Bench::WholeGame _game;
};

/// The most of any picture, shadows included: on a ride through all three districts, and at places all over the city.
/// Says where that is.
double Worst(const std::function<double(const DrawList&)>& costOf)
{
    constexpr int Places = 200;
    double worst = 0;
    CityPose where;
    DrawList list;
    const auto look = [&](const CityPose& place) {
        list.Build(*Camera::Main(), PictureQuality::Of(QualityLevel::Medium));
        // Only a higher cost replaces the record, so of equal pictures the first one's place is
        // reported.
        if (costOf(list) > worst)
            std::tie(worst, where) = std::pair(costOf(list), place);
    };
    // The record is not reset between the two parts. The second line therefore covers ride and
    // places together and is never below the first.
    const auto report = [&](const char* part) {
        std::printf("%s, the most is %.0f at %.0f %.0f %.0f\n", part, worst, where.Position.X, where.Position.Z,
                    where.Heading);
    };
    Tour tour("Varnholt");
    tour.Ride({"OldtownTrackB4", "OldtownPursuit2", "OldtownHidden9", "MarinaPursuit2", "MarinaSpeed1", "MarinaTrackB2",
               "HarbourSpeed1", "HarbourTrackB2", "OldtownTrackA1"},
              look);
    report("On the ride");
    tour.Visit(Places, look);
    report("With the places");
    return worst;
}

double MostTriangles()
{
    return Worst([](const DrawList& list) { return list.TriangleCount(); });
}

// Shadow calls count like the others: 80 for shadows, 150 opaque and 20 transparent make 250.
double MostDrawCalls()
{
    return Worst([](const DrawList& list) {
        return list.ShadowCalls().size() + list.OpaqueCalls().size() + list.TransparentCalls().size();
    });
}

/// In processor time of all threads: the mean over places of the quickest picture, which has no meshes to upload.
double SecondsOfPicture(const std::string& world)
{
    constexpr int Places = 24;
    constexpr int Pictures = 4;
    Tour tour(world);
    OffscreenContext context;
    Renderer renderer;
    double seconds = 0;
    tour.Visit(Places, [&](const CityPose&) {
        // Starts afresh at every place. The first picture there may have meshes to send, and
        // taking the least drops it as soon as a later one is quicker.
        double least = Math::Infinity;
        for (int picture = 0; picture < Pictures; ++picture)
        {
            const double start = Bench::SecondsOn(CLOCK_PROCESS_CPUTIME_ID);
            renderer.Draw(PictureQuality::Of(QualityLevel::Medium));
            // Waits until OpenGL has carried out everything, or work still queued would fall
            // outside the measured span.
            glFinish();
            least = std::min(least, Bench::SecondsOn(CLOCK_PROCESS_CPUTIME_ID) - start);
        }
        seconds += least / Places;
    });
    std::printf("%s: %.0f ms of processor time\n", world.c_str(), seconds * 1000);
    return seconds;
}

double PictureOverVillage()
{
    // Kept in a statement of its own, so the Village is done first. Its tour ends with the call,
    // so the two games never run side by side.
    const double village = SecondsOfPicture("Village");
    return SecondsOfPicture("Varnholt") / village;
}

/// A picture at one quality / one at another, by the wall clock: what a player without a graphics card waits. As in
/// play, each is begun while the last is still drawn.
double PictureOver(QualityLevel measured, QualityLevel baseline)
{
    constexpr int Places = 12;
    constexpr int Pictures = 6;
    Tour tour("Varnholt");
    OffscreenContext context;
    Renderer renderer;
    const auto secondsAt = [&](QualityLevel level) {
        Presentation::Statistics().Quality = level;
        const auto draw = [&] { renderer.Draw(PictureQuality::Of(level), [&] { renderer.IsDoneWithin(1); }); };
        const auto finish = [&] {
            renderer.Complete();
            glFinish();
        };
        draw(); // sends the meshes
        // Nothing of the warm-up picture may be left when the clock starts, or it would count
        // towards the six.
        finish();
        const double start = Bench::SecondsOn(CLOCK_MONOTONIC);
        // Waits for completion only after the last picture, so that they overlap. The result is
        // the total shared out: 600 ms for six gives 100 ms each.
        for (int picture = 0; picture < Pictures; ++picture)
            draw();
        finish();
        return (Bench::SecondsOn(CLOCK_MONOTONIC) - start) / Pictures;
    };
    std::vector<double> ratios;
    double seconds = 0;
    tour.Visit(Places, [&](const CityPose&) {
        // Both levels are timed at the same place right after each other, so each ratio compares
        // the same view. 30 ms against 40 ms gives 0.75.
        const double one = secondsAt(baseline);
        const double other = secondsAt(measured);
        ratios.push_back(other / one);
        seconds += other / Places;
    });
    std::printf("%s: %.1f ms\n", EnumText(measured).c_str(), seconds * 1000);
    std::ranges::sort(ratios);
    // Of 12 sorted ratios this is the seventh, the upper of the two in the middle. It relies on
    // Visit having called back for at least seven places.
    return ratios[Places / 2];
}

double LowOverMedium()
{
    return PictureOver(QualityLevel::Low, QualityLevel::Medium);
}

/// How long a picture holds up the game on a ride in a window.
double MillisecondsOnARide(QualityLevel level)
{
    const Bench::GameRun run =
        Bench::GameRun::MeasureInWindow({"--quality", EnumText(level), "--fast", "--seed", "3", "--riders", "10",
                                         "--input", "ride out; hold Up 10; quit"});
    // Takes the first line that fits: "Drew 120 pictures in 8.5 ms" gives 8.5. The starred %*d
    // reads the count without storing it, so a result of 1 means that the time was read. Without
    // such a line the answer is NAN.
    for (const std::string& line : run.Log)
        if (float milliseconds; std::sscanf(line.c_str(), "Drew %*d pictures in %f ms", &milliseconds) == 1)
            return milliseconds;
    return NAN;
}

double LowOverMediumOnARide()
{
    constexpr int Rounds = 2;
    double low = Math::Infinity, medium = Math::Infinity;
    // The levels take turns and the least of each is kept, so one disturbed run does not decide
    // the ratio. As the running value comes first in std::min, a NAN leaves it unchanged.
    for (int round = 0; round < Rounds; ++round)
    {
        low = std::min(low, MillisecondsOnARide(QualityLevel::Low));
        medium = std::min(medium, MillisecondsOnARide(QualityLevel::Medium));
    }
    std::printf("On the ride Low takes %.1f ms and Medium %.1f\n", low, medium);
    return low / medium;
}

double MediumOverHigh()
{
    return PictureOver(QualityLevel::Medium, QualityLevel::High);
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Varnholt: triangles of any picture at the medium preset", MostTriangles, 200'000, ""),
    Bench::Promise::Amount("Varnholt: draw calls of any picture at the medium preset", MostDrawCalls, 300, ""),
    Bench::Promise::Amount("Varnholt: a picture in software / one in the Village", PictureOverVillage, 1.5, "x"),
    Bench::Promise::Amount("Varnholt: the wait for a picture at Low / at Medium", LowOverMedium, 0.75, "x"),
    Bench::Promise::Amount("Varnholt: the wait for a picture at Low / at Medium, on a ride in a window",
                           LowOverMediumOnARide, 0.75, "x"),
    Bench::Promise::Amount("Varnholt: the wait for a picture at Medium / at High", MediumOverHigh, 0.5, "x"),
};
}
