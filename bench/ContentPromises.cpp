/*
 * Compares the game's loading of its packed content with a bare msgpack-c pass over the same
 * files. Set packs the content once for each number of synthetic steps and keeps it in memory, and
 * both benchmarks take their bytes from there. One side loads a whole Content, the other expands,
 * unpacks and walks each file that the schema lists. The promises are on the ratio of the two, so
 * the speed of the machine largely cancels out.
 */
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Promise.h"
#include "WebContent/Authoring/ContentPacker.h"
#include "WebContent/Binary/Compression.h"
#include "WebContent/Content.h"
#include "WebContent/ContentSchema.h"

#include <msgpack.h>

using namespace Engine;
using namespace Game;

namespace
{
/// Five records a step, with ids and codes, children and translations.
constexpr int SyntheticSteps = 10'000;

MemoryWebContentStorage PackSet(int syntheticSteps)
{
    ContentPacker packer;
    packer.AddFolder(Paths::Asset("content"));
    // Ids run from 1000 to 10999 and no two steps share one. Step 0 gives the code
    // synthetic_color_1000 and the preset #0003E8, and its color refers to the phrase of the same
    // step.
    for (int step = 0; step < syntheticSteps; ++step)
        packer.AddText("synthetic", Format(R"({{
            "phrases": [{{"Code": "synthetic_color_{0}", "Text": {{"en-US": "Colour number {0}", "ko-KR": "{0}번 색상"}}}}],
            "customColors": [{{"Id": {0}, "TechTitle": "color{0}", "Preset": "#{0:X6}", "Sort": {0},
                "TitlePhrase": "synthetic_color_{0}", "PricesResolve": [{{"MoneyCode": "soft", "MoneyAmount": {0}}}]}}]}})",
                                           1000 + step));
    return packer.Pack();
}

template <int Steps>
const MemoryWebContentStorage& Set()
{
    // Packed on the first call for this number of steps, then shared by both benchmarks of a
    // ratio.
    static const MemoryWebContentStorage set = PackSet(Steps);
    return set;
}

template <int Steps>
void DecodeAndBind(benchmark::State& state)
{
    // Fetched before the timed loop, so that packing is not measured.
    const MemoryWebContentStorage& set = Set<Steps>();
    for (auto _ : state)
    {
        // A fresh one in each pass, so nothing bound earlier can be reused. Its destruction is
        // timed as well.
        Content content;
        content.Load(set);
        benchmark::DoNotOptimize(content);
    }
}

// Visits each value down to the leaves, map keys included. The sum has no meaning; it gives the
// compiler a result that depends on the walk, so that the walk is not dropped.
uint64_t Walk(const msgpack_object& object)
{
    uint64_t sum = 0;
    if (object.type == MSGPACK_OBJECT_ARRAY)
        for (const msgpack_object& item : std::span(object.via.array.ptr, object.via.array.size))
            sum += Walk(item);
    else if (object.type == MSGPACK_OBJECT_MAP)
        for (const msgpack_object_kv& entry : std::span(object.via.map.ptr, object.via.map.size))
            sum += Walk(entry.key) + Walk(entry.val);
    else
        sum = object.via.u64;
    return sum;
}

/// Takes and expands the same files, and keeps them until all are read, as a load must.
template <int Steps>
void UnpackAndWalk(benchmark::State& state)
{
    const MemoryWebContentStorage& set = Set<Steps>();
    for (auto _ : state)
    {
        std::vector<Compression::Expanded> files;
        msgpack_zone* zone = msgpack_zone_new(MSGPACK_ZONE_CHUNK_SIZE);
        for (const ContentFile& file : ContentSchema::Files())
        {
            // The view points into the newest element and is used up within this pass, before
            // another emplace_back can move the elements.
            const std::string_view plain =
                files.emplace_back(Compression::Expand(*set.LoadBytes(file.FileName()))).View();
            msgpack_object root;
            msgpack_unpack(plain.data(), plain.size(), nullptr, zone, &root);
            benchmark::DoNotOptimize(Walk(root));
        }
        // One zone holds the objects of all files, so they are freed together, within the timed
        // pass.
        msgpack_zone_free(zone);
    }
}

const auto Whole = Bench::Promise::Ratio("Content: decode and bind the set and 50,000 more records / msgpack-c walk",
                                         DecodeAndBind<SyntheticSteps>, UnpackAndWalk<SyntheticSteps>, 1);
// With 0 steps no synthetic text is added, which leaves the content folder alone.
const auto Shipped = Bench::Promise::Ratio("Content: decode and bind the shipped set / msgpack-c walk",
                                           DecodeAndBind<0>, UnpackAndWalk<0>, 1);
}
