/*
 * Frames a body with a mark and a hash, and undoes that when reading. The reader's constructor
 * must take the mark and hash off first, so that what remains is exactly what was hashed.
 */
#include "Engine/Base/Bytes.h"

#include "Engine/Base/NameHash.h"

#include <stdexcept>
#include <utility>

namespace Engine
{
std::string ByteWriter::ToFile(std::string_view mark) const
{
    ByteWriter head;
    head.Add(int32_t{NameHash(_body)});
    return std::string(mark) + head._body + _body;
}

ByteReader::ByteReader(std::string_view file, std::string_view mark, std::string_view kind) : _rest(file), _kind(kind)
{
    if (TakeBytes(mark.size()) != mark)
        throw std::invalid_argument("Expected the mark of a " + _kind);
    const auto hash = Take<int32_t>();
    if (hash != NameHash(_rest))
        throw std::invalid_argument("Expected an undamaged " + _kind);
}

std::string_view ByteReader::TakeBytes(size_t count)
{
    if (_rest.size() < count)
        throw std::invalid_argument("Expected more bytes in a " + _kind);
    // The old view is returned while _rest moves past the bytes taken.
    return std::exchange(_rest, _rest.substr(count)).substr(0, count);
}
}
