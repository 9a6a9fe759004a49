#include "Engine/Device/DamagedFiles.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Net/SecureRandom.h"

#include <filesystem>

namespace Engine::DamagedFiles
{
namespace
{
constexpr const char* Mark = ".damaged-";
}

std::string SetAside(const std::string& path, std::initializer_list<const char*> endings)
{
    std::string aside = path + Mark + SecureRandom::Guid();
    for (const char* ending : endings)
        if (Files::Exists(path + ending))
            std::filesystem::rename(path + ending, aside + ending);
    return aside;
}

int Count(const std::string& name)
{
    int count = 0;
    std::error_code error;
    std::filesystem::directory_iterator file(Paths::UserData(), error);
    for (; !error && file != std::filesystem::directory_iterator(); file.increment(error))
        count += file->path().filename().native().find(name + Mark) != std::string::npos;
    return count;
}
}
