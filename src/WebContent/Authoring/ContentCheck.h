#pragma once

#include <functional>
#include <string>

namespace Game
{
class Content;
struct ContentFile;

using ContentFaultSink = std::function<void(const ContentFile& file, size_t row, const std::string& fault)>;

/// Reports what would load but break the game later: names of records, phrases or assets that do not exist, words
/// that the game does not know, and zeros that something divides by or draws from.
void CheckContent(const Content& content, const ContentFaultSink& report);
}
