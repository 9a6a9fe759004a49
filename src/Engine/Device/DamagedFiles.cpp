/*
 * Renames unreadable files to a unique name that contains a mark, and lists the files in the
 * user's folder by that mark.
 */
#include "Engine/Device/DamagedFiles.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Net/SecureRandom.h"

#include <algorithm>
#include <filesystem>

namespace Engine::DamagedFiles
{
namespace
{
constexpr const char* Mark = ".damaged-";
}

std::string SetAside(const std::string& path, std::initializer_list<const char*> endings)
{
    // One id serves all endings, so files that belong together still share a name afterwards.
    std::string aside = path + Mark + SecureRandom::Guid();
    for (const char* ending : endings)
        if (Files::Exists(path + ending))
            std::filesystem::rename(path + ending, aside + ending);
    return aside;
}

std::vector<std::string> Names()
{
    std::vector<std::string> names;
    std::error_code error;
    // The error code keeps this from throwing: a missing folder gives an empty list.
    std::filesystem::directory_iterator file(Paths::UserData(), error);
    for (; !error && file != std::filesystem::directory_iterator(); file.increment(error))
        if (const std::string name = file->path().filename(); name.find(Mark) != name.npos)
            names.push_back(name);
    std::ranges::sort(names);
    return names;
}
}
