#include "Engine/Base/OpenFile.h"

#include <fcntl.h>
#include <filesystem>
#include <unistd.h>

namespace Engine
{
OpenFile::OpenFile(const std::string& path)
    : _size(std::filesystem::file_size(path)), _descriptor(open(path.c_str(), O_RDONLY | O_CLOEXEC))
{
    if (_descriptor < 0)
        throw std::system_error(errno, std::generic_category(), "Cannot read " + path);
}

OpenFile::~OpenFile()
{
    close(_descriptor);
}

size_t OpenFile::Read(size_t from, std::span<std::byte> into) const
{
    size_t done = 0;
    while (done < into.size())
    {
        const ssize_t count = pread(_descriptor, into.data() + done, into.size() - done, from + done);
        if (count <= 0)
            break;
        done += count;
    }
    return done;
}
}
