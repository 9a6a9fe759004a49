#pragma once

#include <algorithm>
#include <unordered_map>
#include <vector>

namespace Game
{
/// Arrays to use again, by their exact length; one pool for each element type. One thread at a time.
template <class T>
class ArrayPool
{
public:
    /// The array of that length released last, as it was left, or a new one of zeros.
    static std::vector<T> Get(int capacity)
    {
        const auto found = s_pool.find(capacity);
        if (found == s_pool.end() || found->second.empty())
            return std::vector<T>(capacity);
        std::vector<T> array = std::move(found->second.back());
        found->second.pop_back();
        return array;
    }

    static void Release(std::vector<T>&& pooledInstance, bool clear = false)
    {
        if (pooledInstance.empty() || s_pool.size() > MostLengths)
            return;
        if (clear)
            std::generate(pooledInstance.begin(), pooledInstance.end(), [] { return T(); });
        s_pool[pooledInstance.size()].push_back(std::move(pooledInstance));
    }

private:
    /// Beyond so many different lengths, arrays are no longer taken back.
    static constexpr size_t MostLengths = 1000;

    static inline std::unordered_map<size_t, std::vector<std::vector<T>>> s_pool;
};
}
