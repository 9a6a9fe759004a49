/*
 * Draws bytes from the kernel with getrandom and shapes 16 of them into a random GUID.
 */
#include "Engine/Net/SecureRandom.h"

#include "Engine/Net/Encoding.h"

#include <sys/random.h>
#include <system_error>

namespace Engine::SecureRandom
{
void Fill(std::span<char> bytes)
{
    for (size_t filled = 0; filled < bytes.size();)
    {
        // A call may give fewer bytes than asked or be interrupted by a signal, so the loop goes
        // on from what is filled.
        const ssize_t added = getrandom(bytes.data() + filled, bytes.size() - filled, 0);
        if (added >= 0)
            filled += added;
        else if (errno != EINTR)
            throw std::system_error(errno, std::generic_category(), "The system gives no random bytes");
    }
}

std::string Bytes(size_t count)
{
    std::string bytes(count, '\0');
    Fill(bytes);
    return bytes;
}

std::string Guid()
{
    std::string bytes = Bytes(16);
    bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40); // version 4: random
    bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80); // the variant of RFC 4122
    std::string text = Encoding::ToHex(bytes);
    // From the back, so that an insertion does not shift the places still to come.
    for (const size_t place : {20, 16, 12, 8})
        text.insert(place, 1, '-');
    return text;
}
}
