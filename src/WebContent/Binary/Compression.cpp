/*
 * Puts LZ4 frames around MessagePack bytes and takes them off again. Expand has FindBlocks list
 * the compressed pieces as views into the input, then unpacks them one behind the other into a
 * single buffer. The two writers build the frames that FindBlocks recognises, so a change to
 * either layout has to be made on both sides.
 */
#include "WebContent/Binary/Compression.h"

#include "Engine/Base/Format.h"
#include "WebContent/Binary/MessagePackReader.h"
#include "WebContent/Binary/MessagePackWriter.h"
#include "WebContent/ContentError.h"

#include <lz4.h>

#include <algorithm>
#include <vector>

namespace Game::Compression
{
namespace
{
constexpr int8_t BlockArrayExtension = 98;
constexpr int8_t SingleBlockExtension = 99;

struct Block
{
    Block(int32_t length, std::string_view compressed) : Length(length), Compressed(compressed)
    {
        // The sign is tested first, so the cast to size_t never sees a negative length. Ten
        // compressed bytes may declare up to 2550 and no more. The limit on the compressed size
        // also keeps the later cast to int exact.
        if (length <= 0 || compressed.size() > LZ4_MAX_INPUT_SIZE ||
            static_cast<size_t>(length) > MaxExpansion * compressed.size())
            throw ContentError(Engine::Format("a block of {0} bytes cannot expand to {1}", compressed.size(), length));
    }

    int32_t Length;
    std::string_view Compressed;
};

/// Empty for a plain file.
std::vector<Block> FindBlocks(std::string_view file)
{
    MessagePackReader reader(file);
    // SIZE_MAX stands for "not an array", which no real count reaches.
    const size_t items = reader.IsAtArray() ? reader.ReadArrayCount() : SIZE_MAX;
    // An empty array may be the last byte of the file, where looking for an extension would throw,
    // so the count is tested first.
    if (items == 0 || !reader.IsAtExtension())
        return {};

    const auto [type, data] = reader.ReadExtension();
    MessagePackReader lengths(data);
    std::vector<Block> blocks;
    if (items == SIZE_MAX && type == SingleBlockExtension)
    {
        const int32_t length = lengths.ReadInt32();
        blocks.emplace_back(length, lengths.Rest());
    }
    else if (items != SIZE_MAX && type == BlockArrayExtension)
    {
        if (items == 1)
            reader.Fail("a compressed block");
        // The lengths lie together in the extension and the blocks follow as items of the array:
        // three items mean two blocks. The two reads use separate readers, so their order does not
        // matter.
        while (blocks.size() < items - 1)
            blocks.emplace_back(lengths.ReadInt32(), reader.ReadBinary());
    }
    return blocks;
}

Expanded Allocate(size_t size)
{
    // Left uninitialised, because Expand fills the whole buffer before handing it out.
    return {std::make_unique_for_overwrite<char[]>(size), size};
}

std::string Compress(std::string_view plain)
{
    // The bound covers data that does not shrink at all. The block is then cut to the size really
    // used.
    const int capacity = LZ4_compressBound(static_cast<int>(plain.size()));
    std::string block(capacity, '\0');
    block.resize(LZ4_compress_default(plain.data(), block.data(), static_cast<int>(plain.size()), capacity));
    return block;
}
}

Expanded Expand(std::string_view file)
{
    const std::vector<Block> blocks = FindBlocks(file);
    if (blocks.empty())
    {
        Expanded copy = Allocate(file.size());
        std::ranges::copy(file, copy.Bytes.get());
        return copy;
    }

    size_t size = 0;
    for (const Block& block : blocks)
        size += block.Length;
    Expanded expanded = Allocate(size);
    char* next = expanded.Bytes.get();
    for (const auto& [length, compressed] : blocks)
    {
        // `length` is also the room given to LZ4, so a block cannot write past its own part. A
        // negative result, for broken data, and a short one both fail the comparison.
        if (LZ4_decompress_safe(compressed.data(), next, static_cast<int>(compressed.size()), length) != length)
            throw ContentError(Engine::Format("a compressed block does not expand to its {0} bytes", length));
        next += length;
    }
    return expanded;
}

std::string ToBlockArray(std::string_view plain, size_t blockLength)
{
    MessagePackWriter lengths;
    MessagePackWriter blocks;
    size_t count = 0;
    for (size_t start = 0; start < plain.size(); start += blockLength, ++count)
    {
        // The last piece may be shorter: 2.5 MiB cut at 1 MiB gives three, the last of 524288
        // bytes, and an array of four items.
        const std::string_view piece = plain.substr(start, blockLength);
        lengths.Integer(std::ssize(piece));
        blocks.Binary(Compress(piece));
    }
    return MessagePackWriter()
        .Array(1 + count)
        .Extension(BlockArrayExtension, lengths.Bytes())
        .Raw(blocks.Bytes())
        .Bytes();
}

std::string ToSingleBlock(std::string_view plain)
{
    const std::string data = MessagePackWriter().Integer(std::ssize(plain)).Raw(Compress(plain)).Bytes();
    return MessagePackWriter().Extension(SingleBlockExtension, data).Bytes();
}
}
