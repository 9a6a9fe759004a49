#pragma once

#include <memory>
#include <string>
#include <string_view>

/// The frame around content files and catalogs: plain MessagePack, one LZ4 block, or an array of LZ4 blocks.
namespace Game::Compression
{
/// No LZ4 block grows more than this, so a greater declared length is refused before any memory is taken.
constexpr size_t MaxExpansion = 255;

/// Bytes that stay where they are when this is moved.
struct Expanded
{
    std::unique_ptr<char[]> Bytes;
    size_t Size = 0;

    std::string_view View() const { return {Bytes.get(), Size}; }
};

/// Takes any of the three frames. Throws `ContentError`.
Expanded Expand(std::string_view file);

std::string ToBlockArray(std::string_view plain, size_t blockLength = 1 << 20);
std::string ToSingleBlock(std::string_view plain);
}
