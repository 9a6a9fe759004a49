#include "LocalRealm/Meta/WriteAheadLog.h"

#include <array>
#include <cstdint>

namespace LocalRealm
{
namespace
{
// The file begins with a header: a mark, the format's version, the size of a page, a count, two salts and two sums.
// Frames follow, each a header and a page. A frame's header holds the number of its page, the size of the database if
// the frame ends a transaction and else 0, the salts and two sums. All are words of four bytes, the highest first.
constexpr size_t HeaderSize = 32;
constexpr size_t FrameHeaderSize = 24;
constexpr size_t SaltsSize = 8;

/// Its last bit tells in which order the sums take the bytes of a word.
constexpr uint32_t Mark = 0x377f0682;

uint32_t WordAt(std::string_view bytes, size_t place, bool isHighestFirst = true)
{
    uint32_t word = 0;
    for (size_t index = 0; index < sizeof word; ++index)
        word = word << 8 | static_cast<uint8_t>(bytes[place + (isHighestFirst ? index : sizeof word - 1 - index)]);
    return word;
}

/// It runs on from the header through all frames.
class Sums
{
public:
    explicit Sums(bool isHighestFirst) : _isHighestFirst(isHighestFirst) {}

    void Add(std::string_view bytes)
    {
        for (size_t place = 0; place + 2 * sizeof(uint32_t) <= bytes.size(); place += 2 * sizeof(uint32_t))
        {
            _sums[0] += WordAt(bytes, place, _isHighestFirst) + _sums[1];
            _sums[1] += WordAt(bytes, place + sizeof(uint32_t), _isHighestFirst) + _sums[0];
        }
    }

    bool AreAt(std::string_view bytes, size_t place) const
    {
        return _sums == std::array{WordAt(bytes, place), WordAt(bytes, place + sizeof(uint32_t))};
    }

private:
    std::array<uint32_t, 2> _sums{};
    bool _isHighestFirst;
};
}

bool HasLostCommits(std::string_view log)
{
    constexpr size_t PageSizePlace = 8;
    constexpr size_t SaltsPlace = 16;
    constexpr size_t SumsPlace = 24;
    if (log.size() <= HeaderSize)
        return false;
    Sums sums(WordAt(log, 0) & 1);
    sums.Add(log.substr(0, SumsPlace));
    if ((WordAt(log, 0) & ~1u) != Mark || !sums.AreAt(log, SumsPlace))
        return true;

    const std::string_view salts = log.substr(SaltsPlace, SaltsSize);
    const size_t frameSize = FrameHeaderSize + WordAt(log, PageSizePlace);
    bool isFollowed = true;
    for (size_t place = HeaderSize; place + frameSize <= log.size(); place += frameSize)
    {
        constexpr size_t FrameSaltsPlace = 8;
        constexpr size_t FrameSumsPlace = 16;
        const std::string_view frame = log.substr(place, frameSize);
        // Behind the end of the log may stand frames of an earlier one, which had other salts.
        const bool isOfThisLog = frame.substr(FrameSaltsPlace, SaltsSize) == salts;
        sums.Add(frame.substr(0, FrameSaltsPlace));
        sums.Add(frame.substr(FrameHeaderSize));
        isFollowed = isFollowed && isOfThisLog && sums.AreAt(frame, FrameSumsPlace);
        const bool endsTransaction = WordAt(frame, sizeof(uint32_t)) != 0;
        if (!isFollowed && isOfThisLog && endsTransaction)
            return true;
    }
    return false;
}
}
