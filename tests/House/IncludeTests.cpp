#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"

#include <gtest/gtest.h>
#include <sstream>

using namespace Engine;

namespace
{
/// A folder may include itself and those before it.
constexpr std::string_view Floors[] = {"Engine",      "Runtime",         "WebContent", "Shared",
                                       "MetaNetwork", "RealtimeNetwork", "Analytics",  "Client"};

/// Folders beside the house, with the highest floor each may include. No floor includes them.
const std::map<std::string_view, std::string_view> Outbuildings = {{"LocalRealm", "RealtimeNetwork"},
                                                                   {"CityGenerator", "Client"}};

/// Outside libraries, by the start of their headers' names, with the one folder whose .cpp files may see them.
const std::map<std::string_view, std::string_view> Libraries = {
    {"rapidjson/", "Engine/Base/"},    {"bt", "Engine/Physics/"},        {"Bullet", "Engine/Physics/"},
    {"Recast", "Engine/Navigation/"},  {"Detour", "Engine/Navigation/"}, {"epoxy/", "Engine/Rendering/"},
    {"tiny_gltf", "Engine/Geometry/"}, {"ft2build", "Engine/Canvas/"},   {"AL/", "Engine/Audio/"},
    {"curl/", "Engine/Net/"},          {"boost/", "Engine/Net/"},        {"openssl/", "Engine/Net/"},
    {"sqlite3", "LocalRealm/"}};

struct Include
{
    std::string File;
    std::string Header;
};

std::vector<Include> IncludesOpenedBy(char bracket)
{
    const std::string sources = Paths::Assets() + "/../src/";
    const std::string start = std::string("#include ") + bracket;
    std::vector<Include> includes;
    for (const std::string& file : Files::List(sources))
    {
        std::istringstream lines(*Files::Read(sources + file));
        for (std::string line; std::getline(lines, line);)
            if (line.starts_with(start))
                includes.push_back({file, line.substr(start.size())});
    }
    EXPECT_FALSE(includes.empty());
    return includes;
}

std::string_view TopFolder(std::string_view path)
{
    return path.substr(0, path.find('/'));
}

bool MayInclude(std::string_view folder, std::string_view other)
{
    if (folder == other)
        return true;
    const auto outbuilding = Outbuildings.find(folder);
    const auto* floor = std::ranges::find(Floors, outbuilding == Outbuildings.end() ? folder : outbuilding->second);
    return floor != std::end(Floors) && std::ranges::find(Floors, other) <= floor;
}

TEST(Includes, PointOnlyToLowerFloors)
{
    for (const auto& [file, header] : IncludesOpenedBy('"'))
        EXPECT_TRUE(MayInclude(TopFolder(file), TopFolder(header))) << file << " includes \"" << header;
}

TEST(Includes, KeepEachOutsideLibraryInOneFolder)
{
    for (const auto& [file, header] : IncludesOpenedBy('<'))
        for (const auto& [library, folder] : Libraries)
            EXPECT_TRUE(!header.starts_with(library) || file.starts_with(folder)) << file << " includes <" << header;
}
}
