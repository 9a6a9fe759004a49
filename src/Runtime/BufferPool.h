#pragma once

#include <memory>
#include <span>
#include <stdexcept>
#include <vector>

namespace Game
{
class BufferBucket;

/// The untyped storage of an `ArrayBuffer`.
class BufferLoan
{
public:
    BufferLoan() = default;
    BufferLoan(std::shared_ptr<BufferBucket> owner, std::shared_ptr<void> array);
    BufferLoan(BufferLoan&&) = default;
    BufferLoan& operator=(BufferLoan other) noexcept;
    ~BufferLoan() { Release(); }

    /// The size of its bucket, often more than was asked for.
    int Count() const;
    /// Gives the array back to its bucket and leaves this buffer empty.
    void Release();
    void Dispose() { Release(); }

protected:
    void* Data() const { return _array.get(); }

private:
    std::shared_ptr<BufferBucket> _owner;
    std::shared_ptr<void> _array;
};

/// An array on loan, with the contents its last holder left. It goes back when it is released or destroyed.
template <class T>
class ArrayBuffer : public BufferLoan
{
public:
    /// Empty.
    ArrayBuffer() = default;
    explicit ArrayBuffer(BufferLoan loan) : BufferLoan(std::move(loan)) {}

    std::span<T> Array() const { return {begin(), end()}; }
    T* begin() const { return static_cast<T*>(Data()); }
    T* end() const { return begin() + Count(); }

    T& operator[](int index) const
    {
        if (index < 0 || index >= Count())
            throw std::out_of_range("An index lies outside its buffer");
        return begin()[index];
    }
};

/// What all `BufferPool<T>` share.
class BufferBuckets
{
public:
    using ArrayMaker = std::shared_ptr<void> (*)(int size);

    BufferBuckets(int bucketsCount, int smallest, int largest, int multipleOf, ArrayMaker makeArray);
    BufferLoan Take(int size) const;

private:
    std::vector<std::shared_ptr<BufferBucket>> _buckets;
    int _largest = 0;
};

/// Buffers in a fixed number of sizes, spaced geometrically. Any number of threads may take and release at once.
template <class T>
class BufferPool
{
public:
    /// Every size is rounded up to `multipleOf`. Senseless arguments are logged and leave the pool without buckets.
    BufferPool(int bucketsCount, int smallest, int largest, int multipleOf = 1)
        : _buckets(bucketsCount, smallest, largest, multipleOf, MakeArray)
    {
    }

    /// A buffer of at least `size` elements; above the largest size, an error line and an empty buffer.
    ArrayBuffer<T> Take(int size) const { return ArrayBuffer<T>(_buckets.Take(size)); }

private:
    static std::shared_ptr<void> MakeArray(int size) { return std::shared_ptr<T[]>(new T[size]()); }

    BufferBuckets _buckets;
};
}
