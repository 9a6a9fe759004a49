// Makes a world's city from its plan, checks it, and takes pictures of it. See docs/generator.md.

#include "CityGenerator/Checking/CityCheck.h"
#include "CityGenerator/Checking/CityPictures.h"
#include "CityGenerator/Checking/OpenWorld.h"
#include "CityGenerator/Plan/CityBuilder.h"
#include "Client/Graphics/GraphicSettings.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"
#include "Engine/Base/Text.h"
#include "Engine/Scene/Catalogue.h"

#include <cstdio>
#include <ctime>

using namespace Game;
using namespace Game::CityGenerator;

namespace
{
constexpr const char* Usage = R"(Usage:
  citytool build WORLD FOLDER                       makes the city of assets/worlds/WORLD/Plan.jsonc
  citytool check WORLD                              lists what is wrong with the world that the build made
  citytool picture WORLD FOLDER                     from above, and for each preset a sheet of 24 views from the saddle
  citytool picture WORLD FILE.png [X Z METRES]      only from above, with lanes, links and lights drawn in
  citytool view WORLD FILE X Z HEADING [HEIGHT]     from the saddle, or from a height
)";

constexpr float SaddleHeight = 1.9f;

using Arguments = std::vector<std::string>;

// Throws for anything that is not a number, so a mistyped argument ends the command instead of
// counting as 0.
float NumberOf(const std::string& text)
{
    const std::optional<float> number = Text::ParseFloat(text);
    if (!number)
        throw std::invalid_argument(Format("Expected a number, got \"{0}\"", text));
    return *number;
}

void Say(std::string_view text)
{
    // `std::clock` counts processor time, so several busy threads make it run ahead of a wall
    // clock, and waiting does not show.
    LogSink::Info(Format("{0,6:F1} s  {1}", static_cast<double>(std::clock()) / CLOCKS_PER_SEC, text));
}

void Build(const std::string& world, const std::string& folder)
{
    // `BuildCity` gets `Say` to report its progress. `SaveTo` comes after it has returned, so a
    // build that throws saves nothing here.
    const AssetWriter result = BuildCity(CityPlan::Load(world), world, Say);
    result.SaveTo(folder);
    Say(Format("Wrote {0} files to {1}", result.Files().size(), folder));
}

void Check(const std::string& world)
{
    // Each finding is logged as an error, which raises the count that `main` turns into exit code
    // 1. The total is plain information, so a world with 0 findings ends with 0.
    const std::vector<std::string> findings = CheckWorld(world);
    for (const std::string& finding : findings)
        LogSink::Error(world + ", " + finding);
    LogSink::Info(Format("{0}: {1} findings", world, findings.size()));
}

void Picture(const Arguments& given)
{
    std::optional<Rect> area;
    // `Run` lets through 3 or 6 words, so more than 3 means that X, Z and METRES are all there.
    // Otherwise `area` stays empty and no part of the city is singled out.
    if (given.size() > 3)
    {
        const Vector2 size = Vector2::One * NumberOf(given[5]);
        // X and Z name the middle of the picture, while the rectangle starts at its corner: `100
        // 50 40` gives the corner 80, 30 and a side of 40.
        area = Rect::FromMinSize(Vector2{NumberOf(given[3]), NumberOf(given[4])} - size / 2, size);
        if (area->IsEmpty())
            throw std::invalid_argument("Expected a picture of more than 0 metres");
    }
    SceneObject& city = OpenWorld(given[1]);
    ShowAllSectors(city);
    Files::Write(given[2], PictureFromAbove(city, area)->EncodePng());
}

/// Says of each view where it is and what it cost.
void Sheets(const std::string& world, const std::string& folder)
{
    constexpr int Views = 24;
    SceneObject& city = OpenWorld(world);
    ShowAllSectors(city);
    for (const auto& preset : Catalogue::Get<GraphicSettings>("settings/GraphicSettings")->GraphicPresets)
    {
        // Has to come before the views, which are taken anew for each preset so that pictures and
        // costs can be compared.
        preset.City.Apply();
        std::vector<std::unique_ptr<Texture>> pictures;
        for (const auto& [place, heading] : SpreadViews(city, Views))
        {
            pictures.push_back(PictureFromSaddle(place.XZ(), heading, SaddleHeight));
            // Read straight after the picture, so that the figures belong to this view.
            const FrameStatistics& cost = Presentation::Statistics();
            // The picture is in the list already, so the views are numbered from 1.
            LogSink::Info(Format("{0} {1,2} at {2,4:F0} {3,4:F0} {4,4:F0}: {5,6} triangles, {6,3} draw calls",
                                 EnumText(preset.GraphicType), pictures.size(), place.X, place.Z, heading,
                                 cost.Triangles, cost.DrawCalls));
        }
        Files::Write(Format("{0}/{1}.png", folder, EnumText(preset.GraphicType)), ContactSheet(pictures)->EncodePng());
    }
    // Taken once, after the loop, and so with the last preset applied.
    Files::Write(folder + "/Above.png", PictureFromAbove(city)->EncodePng());
}

void View(const Arguments& given)
{
    const Vector2 place{NumberOf(given[3]), NumberOf(given[4])};
    // The count includes the command itself: `view` with a height has 7 words, and the height is
    // the last.
    const float height = given.size() > 6 ? NumberOf(given[6]) : SaddleHeight;
    ShowAllSectors(OpenWorld(given[1]));
    Files::Write(given[2], PictureFromSaddle(place, NumberOf(given[5]), height)->EncodePng());
}

/// False if the arguments are no command.
bool Run(const Arguments& given)
{
    const auto is = [&](std::string_view command, size_t count) {
        // The size is compared first, so `given[0]` is not touched when there are no words.
        return given.size() == count && given[0] == command;
    };
    // `picture` with 3 words has two meanings, told apart by the ending: `picture Village out`
    // makes sheets in a folder, `picture Village out.png` one picture. The test for the folder
    // must stay ahead of the general one.
    if (is("build", 3))
        Build(given[1], given[2]);
    else if (is("check", 2))
        Check(given[1]);
    else if (is("picture", 3) && !given[2].ends_with(".png"))
        Sheets(given[1], given[2]);
    else if (is("picture", 3) || is("picture", 6))
        Picture(given);
    else if (is("view", 6) || is("view", 7))
        View(given);
    else
        return false;
    return true;
}
}

int main(int count, char** arguments)
{
    // Starts as true, because a command that throws never gets to assign it. Such a failure must
    // not be answered with the usage.
    bool isUnderstood = true;
    LogSink::Guard([&] { isUnderstood = Run({arguments + 1, arguments + count}); });
    Loop::Reset();
    if (!isUnderstood)
        std::fputs(Usage, stderr);
    // 2 stands for words that are no command, 1 for logged errors, 0 for a run without them.
    return !isUnderstood ? 2 : LogSink::ErrorCount() == 0 ? 0 : 1;
}
