#pragma once

#include <span>
#include <string>

namespace Engine
{
/// A file to read pieces of, for one that is too large to be kept in memory. It stays what it was when `Files::Write`
/// puts another in its place. Callable from any thread.
class OpenFile
{
public:
    /// Throws `std::system_error` if it is missing or unreadable.
    explicit OpenFile(const std::string& path);
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;
    ~OpenFile();

    size_t Size() const { return _size; }
    /// Returns how many bytes there were: fewer than asked for where the file ends.
    size_t Read(size_t from, std::span<std::byte> into) const;

private:
    size_t _size;
    int _descriptor;
};
}
