#include "Engine/Base/Paths.h"

#include "Engine/Base/Files.h"

#include <cstdlib>
#include <filesystem>

namespace fs = std::filesystem;

namespace Engine::Paths
{
namespace
{
std::string assetOverlay;
std::string userData;

std::string FindAssets()
{
    for (fs::path folder = Program(); folder.has_relative_path(); folder = folder.parent_path())
        if (fs::is_directory(folder / "assets"))
            return folder / "assets";
    throw std::runtime_error("Expected a folder \"assets\" in or above " + Program());
}
}

std::string Program()
{
    return fs::read_symlink("/proc/self/exe").parent_path();
}

std::string Assets()
{
    static const std::string folder = FindAssets();
    return folder;
}

void SetAssetOverlay(std::string folder)
{
    assetOverlay = std::move(folder);
}

std::vector<std::string> AssetFolders()
{
    static const std::string generated = fs::path(Program()).parent_path() / "generated";
    if (assetOverlay.empty())
        return {Assets(), generated};
    return {assetOverlay, Assets(), generated};
}

std::string Asset(const std::string& relativePath)
{
    for (const std::string& folder : AssetFolders())
        if (std::string path = folder + "/" + relativePath; Files::Exists(path))
            return path;
    return Assets() + "/" + relativePath;
}

std::string UserData()
{
    if (userData.empty())
        throw std::logic_error("The folder for the user's data was needed before Paths::SetUserData named it");
    return userData;
}

void SetUserData(std::string folder)
{
    userData = std::move(folder);
}

std::string DefaultUserData(const std::string& name)
{
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
        return fs::path(data) / name;
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / ".local/share" / name;
}
}
