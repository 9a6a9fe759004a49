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
    std::string aside = path + Mark + SecureRandom::Guid();
    for (const char* ending : endings)
        if (Files::Exists(path + ending))
            std::filesystem::rename(path + ending, aside + ending);
    return aside;
}

int Count()
{
    const auto isOne = [](const std::string& file) { return file.find(Mark) != file.npos; };
    return static_cast<int>(std::ranges::count_if(Files::List(Paths::UserData()), isOne));
}
}
