/*
 * Reads the include lines of the files under src and fails where one breaks the order of the
 * folders. That order is kept in arrays, where a later place means a higher floor, so a check
 * looks up both ends of an include and compares their places. Three tests judge direct includes of
 * our own headers: between top folders, inside the client, and from the city generator into the
 * client. The last test also follows includes through our headers, so that an outside library
 * cannot slip into another folder that way.
 */
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>
#include <sstream>

using namespace Engine;

namespace
{
/// A folder may include itself and those before it.
constexpr std::string_view Floors[] = {"Engine",      "Runtime",         "WebContent", "Shared",
                                       "MetaNetwork", "RealtimeNetwork", "Analytics",  "Client"};

/// Folders beside the house, with the highest floor each may include. No floor includes them.
const std::map<std::string_view, std::string_view> Outbuildings = {
    {"LocalRealm", "RealtimeNetwork"}, {"CityGenerator", "Client"}, {"SoundStudio", "Engine"}, {"Workshop", "Client"}};

/// The folders of src/Client, a line for each floor. A folder may include itself and those before it; a file belongs to
/// the longest name that fits. "" is the top folder, with the service container and the two component bases.
// clang-format off
constexpr std::string_view ClientFolders[] = {
    // Ground
    "", "Tools", "ServerTime", "LocalStorage", "Graphics", "Presets", "Audio", "Markers", "Adverts", "Tutorial/Gate",
    // Interface kit
    "UI/TweenKit", "UI/Localization", "UI/Icons", "UI/Buttons", "UI/Layout", "UI/Lists", "UI/Timers", "UI/Widgets",
    "UI/Windows", "UI/Notices", "UI/Currency", "UI/Rewards", "UI/Adverts", "UI/Badges", "UI/Effects",
    // Session
    "AuthSystem", "Loading", "Notifications", "Bank",
    // City
    "Zones", "City", "Environment", "Sectors", "Districts",
    // Riding
    "Player/Bike", "Player/Character", "Nitro", "Player", "Respawn", "CameraSystem", "UI/BikeControls",
    "Traffic", "Navigation", "Looks", "Rewards",
    // Mission ground
    "Missions", "UI/Map", "Missions/Offer",
    // Play
    "Garages",
    "Missions/Delivery", "Missions/Follow",
    "Stunts", "StuntMissionSystem", "Collectables", "FastTrackMissions", "BikeDeliveryMissions", "Missions/Campaign",
    "Events/Views", "Missions/Event", "Events",
    "DailyTask", "DistrictGoal",
    // Screens
    "UI/Missions", "UI/Garage", "GarageRoom", "UI/Settings", "UI/Chat", "UI/MapWindow", "UI/Hud",
    // Top
    "Scenes", "Trackers", "Tutorial", "World", "ServerMaintenance", "DebugWindow", "EntryPoints"};
// clang-format on

/// Of the client, the generator sees these and nothing else.
constexpr std::string_view CityFloor[] = {"Zones", "City", "Environment", "Sectors", "Districts"};

/// Outside libraries, by the start of their headers' names, with the one folder that may see them.
const std::map<std::string_view, std::string_view> Libraries = {{"rapidjson/", "Engine/Base/"},
                                                                {"btBullet", "Engine/Physics/"},
                                                                {"BulletCollision/", "Engine/Physics/"},
                                                                {"LinearMath/", "Engine/Physics/"},
                                                                {"recastnavigation/", "Engine/Navigation/"},
                                                                {"epoxy/", "Engine/Rendering/"},
                                                                {"stb_image", "Engine/Rendering/"},
                                                                {"tiny_gltf", "Engine/Geometry/"},
                                                                {"ft2build", "Engine/Canvas/"},
                                                                {"SDL", "Engine/Host/"},
                                                                {"AL/", "Engine/Audio/"},
                                                                {"stb_vorbis", "Engine/Audio/"},
                                                                {"curl/", "Engine/Net/"},
                                                                {"boost/", "Engine/Net/"},
                                                                {"openssl/", "Engine/Net/"},
                                                                {"lz4", "WebContent/"},
                                                                {"geos_c", "CityGenerator/Geometry/Triangulation.cpp"},
                                                                {"clipper", "CityGenerator/Geometry/PolygonOffset.cpp"},
                                                                {"sqlite3", "LocalRealm/"}};

// For our own headers both are paths from src, so `FilesThatSee` can match the header of one entry
// with the file of another.
struct Include
{
    std::string File;
    std::string Header;
};

// Takes only lines that begin with exactly "#include " and the bracket, so an indented include is
// passed over.
std::vector<Include> IncludesOpenedBy(char bracket)
{
    const std::string sources = Paths::Assets() + "/../src/";
    const std::string start = std::string("#include ") + bracket;
    std::vector<Include> includes;
    for (const std::string& file : Files::List(sources))
    {
        std::istringstream lines(*Files::Read(sources + file));
        // For "Engine/Base/Files.h" in quotation marks, the start is 10 long and the closing sign
        // is at 29, so 19 characters are kept and a comment behind them is dropped.
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with(start))
                includes.push_back(
                    {file, line.substr(start.size(), line.find_first_of("\">", start.size()) - start.size())});
    }
    // With a wrong path nothing would be read, and the tests that loop over the result would pass
    // without a check.
    EXPECT_FALSE(includes.empty());
    return includes;
}

std::string_view TopFolder(std::string_view path)
{
    return path.substr(0, path.find('/'));
}

// LocalRealm, for example, stands on RealtimeNetwork at place 5: it may include Shared at 3, but
// not Analytics at 6.
bool MayInclude(std::string_view folder, std::string_view other)
{
    // An outbuilding is not among the floors, so this is what lets it include itself.
    if (folder == other)
        return true;
    const auto outbuilding = Outbuildings.find(folder);
    const auto* floor = std::ranges::find(Floors, outbuilding == Outbuildings.end() ? folder : outbuilding->second);
    // An unknown `other`, or another outbuilding, is found at the end of the array, behind every
    // floor, and so is refused.
    return floor != std::end(Floors) && std::ranges::find(Floors, other) <= floor;
}

TEST(Includes, PointOnlyToLowerFloors)
{
    for (const auto& [file, header] : IncludesOpenedBy('"'))
        EXPECT_TRUE(MayInclude(TopFolder(file), TopFolder(header))) << file << " includes " << header;
}

constexpr std::string_view Client = "Client/";

/// The entry of `ClientFolders` for a path that begins with "Client/"; null if there is none.
const std::string_view* ClientFolderOf(std::string_view path)
{
    path.remove_prefix(Client.size());
    // The first entry is "", the top folder, which the loop below never tries.
    if (path.find('/') == path.npos)
        return ClientFolders;
    // Cuts one part off the end at a time, so that the longest name wins: "Missions/Offer/View.h"
    // is tried whole, then as "Missions/Offer", which is found before "Missions" gets its turn.
    for (size_t end = path.size(); end != path.npos; end = path.rfind('/', end - 1))
        if (const auto* folder = std::ranges::find(ClientFolders, path.substr(0, end));
            folder != std::end(ClientFolders))
            return folder;
    return nullptr;
}

TEST(Includes, InsideTheClientPointOnlyToEarlierFolders)
{
    for (const auto& [file, header] : IncludesOpenedBy('"'))
    {
        if (!file.starts_with(Client) || !header.starts_with(Client))
            continue;
        // Ends the test at the first file without a place, as there is nothing to compare its
        // headers with.
        ASSERT_TRUE(ClientFolderOf(file)) << file << ": give its folder a place in ClientFolders";
        // Both pointers go into `ClientFolders`, so the smaller one is the earlier folder; null
        // has no place there and is ruled out first. "UI/Map" may include "Missions", but not the
        // other way round.
        EXPECT_TRUE(ClientFolderOf(header) && ClientFolderOf(header) <= ClientFolderOf(file))
            << file << " includes " << header << ", which stands higher";
    }
}

// `Outbuildings` lets CityGenerator include all of Client; this narrows it to `CityFloor`. Headers
// directly in Client belong to "" and are refused.
TEST(Includes, ShowTheGeneratorOnlyTheCityFloor)
{
    for (const auto& [file, header] : IncludesOpenedBy('"'))
    {
        if (!file.starts_with("CityGenerator/") || !header.starts_with(Client))
            continue;
        const std::string_view* folder = ClientFolderOf(header);
        EXPECT_TRUE(folder && std::ranges::count(CityFloor, *folder)) << file << " includes " << header;
    }
}

/// The files that include a library, directly or through headers of ours.
std::set<std::string> FilesThatSee(std::string_view library)
{
    // Both lists are read once and kept, because the test calls this for each library.
    static const std::vector<Include> outside = IncludesOpenedBy('<');
    static const std::vector<Include> ours = IncludesOpenedBy('"');
    std::set<std::string> files;
    for (const auto& [file, header] : outside)
        if (header.starts_with(library))
            files.insert(file);
    // Adds files that include one already in the set, until a pass adds none. With 2 direct ones
    // and 1 more behind them, `known` goes from 0 to 2 to 3, and the loop ends when the size is
    // still 3. The set only grows, so headers that include each other cannot keep it running.
    for (size_t known = 0; std::exchange(known, files.size()) != files.size();)
        for (const auto& [file, header] : ours)
            if (files.contains(header))
                files.insert(file);
    return files;
}

TEST(Includes, KeepEachOutsideLibraryInOneFolder)
{
    for (const auto& [library, folder] : Libraries)
    {
        const std::set<std::string> files = FilesThatSee(library);
        // An entry whose library is gone or misspelt would otherwise pass unseen.
        EXPECT_FALSE(files.empty()) << "nothing includes <" << library;
        // `folder` is only the beginning of a path, so it can also name a single file, as it does
        // for geos_c.
        for (const std::string& file : files)
            EXPECT_TRUE(file.starts_with(folder)) << file << " sees <" << library;
    }
}
}
