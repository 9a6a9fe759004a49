/*
 * Lends out untyped arrays from a row of buckets whose sizes grow geometrically. A request goes to
 * the first bucket that is large enough, which hands out its oldest free array or makes a new one.
 * The loan shares ownership of that bucket and puts the array back when it ends. The row does not
 * change after construction and each bucket guards its own queue with a mutex, which is what lets
 * threads take and release at once.
 */
#include "Runtime/BufferPool.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"
#include "Runtime/Log.h"

#include <deque>
#include <mutex>
#include <numbers>

namespace Game
{
/// The free arrays of one size, the oldest first.
class BufferBucket
{
public:
    BufferBucket(int arraySize, BufferBuckets::ArrayMaker makeArray) : ArraySize(arraySize), _makeArray(makeArray) {}

    std::shared_ptr<void> Take()
    {
        const std::lock_guard lock(_mutex);
        if (_buffers.empty())
            return _makeArray(ArraySize);
        std::shared_ptr<void> array = std::move(_buffers.front());
        _buffers.pop_front();
        return array;
    }

    void Return(std::shared_ptr<void> array)
    {
        const std::lock_guard lock(_mutex);
        _buffers.push_back(std::move(array));
    }

    const int ArraySize;

private:
    const BufferBuckets::ArrayMaker _makeArray;
    std::mutex _mutex;
    std::deque<std::shared_ptr<void>> _buffers;
};

namespace
{
/// Null if the arguments make sense.
const char* FaultOf(int bucketsCount, int smallest, int largest, int multipleOf)
{
    if (bucketsCount < 2)
        return "bucketsCount must be at least 2";
    if (smallest < 1)
        return "smallest must be at least 1";
    if (largest < smallest)
        return "largest must be greater than smallest";
    if (multipleOf < 1)
        return "multipleOf must be greater than 0";
    return nullptr;
}
}

BufferLoan::BufferLoan(std::shared_ptr<BufferBucket> owner, std::shared_ptr<void> array)
    : _owner(std::move(owner)), _array(std::move(array))
{
}

BufferLoan& BufferLoan::operator=(BufferLoan other) noexcept
{
    // The former loan leaves in the parameter, whose destructor returns its array.
    _owner.swap(other._owner);
    _array.swap(other._array);
    return *this;
}

int BufferLoan::Count() const
{
    return _owner ? _owner->ArraySize : 0;
}

void BufferLoan::Release()
{
    // Moving the owner out first makes a second release do nothing, and keeps the bucket alive
    // during the return even if the pool is gone.
    if (const auto owner = std::move(_owner))
        owner->Return(std::move(_array));
}

BufferBuckets::BufferBuckets(int bucketsCount, int smallest, int largest, int multipleOf, ArrayMaker makeArray)
{
    if (const char* fault = FaultOf(bucketsCount, smallest, largest, multipleOf))
    {
        Log::Error(fault);
        return;
    }
    _largest = largest;
    const double step = (std::log(largest) - std::log(smallest)) / (bucketsCount - 1);
    for (int i = 0; i < bucketsCount; ++i)
    {
        const double growth = std::pow(std::numbers::e, step * i);
        // For 3 buckets from 10 to 1000 in multiples of 16, the raw sizes 10, 100 and 1000 become
        // 16, 112 and 1008.
        const int arraySize = multipleOf * Math::CeilToInt(growth * smallest / multipleOf);
        _buckets.push_back(std::make_shared<BufferBucket>(arraySize, makeArray));
    }
}

BufferLoan BufferBuckets::Take(int size) const
{
    for (const auto& bucket : _buckets)
    {
        // Rounding can lift the last bucket above the largest size, so that limit is checked by
        // itself: with a limit of 1000 and a bucket of 1008, a request for 1004 is refused.
        if (size <= _largest && size <= bucket->ArraySize)
            return BufferLoan(bucket, bucket->Take());
    }
    Log::Error(Format("Size ({0}) is greater than largest ({1})", size, _largest));
    return {};
}
}
