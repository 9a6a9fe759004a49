#pragma once

#include "Engine/Base/Random.h"

#include <vector>

namespace Game
{
/// A list that is read in a circle.
template <class T>
class RoundBuffer
{
public:
    explicit RoundBuffer(std::vector<T> data) : _data(std::move(data)) {}

    void SetRandomIndex() { _index = Engine::Random::Shared().Range(0, static_cast<int>(_data.size())); }
    /// The default value if the list is empty.
    T GetNext() { return _data.empty() ? T() : _data[std::exchange(_index, (_index + 1) % _data.size())]; }

private:
    std::vector<T> _data;
    size_t _index = 0;
};
}
