#include "CityGenerator/Checking/CityPictures.h"
#include "Client/City/ZeltGraph.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Device/OffscreenContext.h"
#include "Engine/Rendering/Renderer.h"
#include "Promise.h"
#include "WholeGame.h"

#include <cstdio>
#include <epoxy/gl.h>

namespace
{
using namespace Game;

/// The whole game at the medium preset, with the player set down on lanes all over a world.
class Tour
{
public:
    explicit Tour(const std::string& world) : _game(Riders, world)
    {
        _game.World().Client.LocalDataStorage->Settings.GraphicSettings.SetValue({GraphicSettingsType::Medium});
    }

    /// Stays at each place until sectors, traffic and camera have caught up.
    void Visit(int places, const std::function<void(const CityPose&)>& look)
    {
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

    SimulatedClock _clock{SimulatedClock::UsualDate};
    Bench::WholeGame _game;
};

/// The most of any picture, shadows included. Says where that is.
double Worst(const std::function<double(const DrawList&)>& costOf)
{
    constexpr int Places = 200;
    double worst = 0;
    CityPose where;
    DrawList list;
    Tour("Varnholt").Visit(Places, [&](const CityPose& place) {
        list.Build(*Camera::Main(), PictureQuality::Of(QualityLevel::Medium).ShadowMapSize);
        if (costOf(list) > worst)
            std::tie(worst, where) = std::pair(costOf(list), place);
    });
    std::printf("The most is at %.0f %.0f %.0f\n", where.Position.X, where.Position.Z, where.Heading);
    return worst;
}

double MostTriangles()
{
    return Worst([](const DrawList& list) { return list.TriangleCount(); });
}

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
        double least = Math::Infinity;
        for (int picture = 0; picture < Pictures; ++picture)
        {
            const double start = Bench::SecondsOn(CLOCK_PROCESS_CPUTIME_ID);
            renderer.Draw(PictureQuality::Of(QualityLevel::Medium));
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
    const double village = SecondsOfPicture("Village");
    return SecondsOfPicture("Varnholt") / village;
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Varnholt: triangles of any picture at the medium preset", MostTriangles, 200'000, ""),
    Bench::Promise::Amount("Varnholt: draw calls of any picture at the medium preset", MostDrawCalls, 300, ""),
    Bench::Promise::Amount("Varnholt: a picture in software / one in the Village", PictureOverVillage, 1.5, "x"),
};
}
