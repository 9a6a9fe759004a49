#pragma once

#include "Engine/Base/Random.h"

#include <string>
#include <vector>

namespace Testing
{
/// In turn: a beginning of `good`, and a beginning followed by random bytes. The same in every run.
inline std::vector<std::string> BrokenTexts(const std::string& good, int count)
{
    Engine::Random random(1);
    std::vector<std::string> texts;
    for (int index = 0; index < count; ++index)
    {
        std::string text = good.substr(0, random.Range(0, static_cast<int>(good.size()) - 1));
        for (int added = index % 2 == 0 ? 0 : random.Range(8, 64); added > 0; --added)
            text += static_cast<char>(random.Range(0, 256));
        texts.push_back(text);
    }
    return texts;
}
}
