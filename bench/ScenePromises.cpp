/*
 * Sets three jobs of the engine against the same work in bare C++: calling components each frame,
 * copying a tree of objects, and reading JSON into records. For the first two, the plain types
 * take up as much memory as the engine's own, so that the ratio tells of the engine's work and not
 * of a smaller footprint.
 */
#include "Engine/Base/Records.h"
#include "Engine/Scene/Instantiate.h"
#include "Promise.h"

using namespace Engine;

namespace
{
constexpr int CallbackCount = 10'000;
constexpr int TemplateSize = 50;

class Counter final : public Component
{
    OBJECT_TYPE(Counter)

    int Frames = 0;
    std::string Label = "a counter";
    Ref<Counter> Previous;

private:
    void OnFrame() override { ++Frames; }
};
DESCRIBE_TYPE(Counter, Component, FIELD(Frames), FIELD(Label), FIELD(Previous));

void FrameCallbacks(benchmark::State& state)
{
    for (int i = 0; i < CallbackCount; ++i)
        SceneObject::Create("counter").AddComponent<Counter>();
    // One frame passes untimed, so that whatever the new objects need on their first is not
    // measured.
    Loop::RunFrame(0.02f);
    for (auto _ : state)
        Loop::RunFrame(0.02f);
}

/// Laid out like a `Counter`, so that both touch the same amount of memory.
struct Plain
{
    virtual ~Plain() = default;
    virtual void Tick() { ++Frames; }

    // The pointer to the virtual table takes up the space subtracted here, which puts `Frames`
    // right behind a Component's size, as in Counter. If Component had 64 bytes and Counter 120,
    // this would be 56 and `Rest` 52: 8 + 56 + 4 + 52 = 120.
    char Base[sizeof(Component) - sizeof(void*)] = {};
    int Frames = 0;
    char Rest[sizeof(Counter) - sizeof(Component) - sizeof(int)] = {};
};

/// Keeps the compiler from seeing which function is called.
struct OtherPlain final : Plain
{
    void Tick() override { --Frames; }
};

/// The memory of a scene object with one component, without any behaviour.
struct PlainObject
{
    std::string Name = "counter";
    std::vector<std::unique_ptr<Plain>> Components;
    std::vector<std::unique_ptr<PlainObject>> Children;
    // The 80 bytes are the three members above, 32 for the string and 24 for each vector in
    // libstdc++ on a 64-bit system. Another member or library needs another number.
    char Rest[sizeof(SceneObject) - 80] = {};
};

std::unique_ptr<PlainObject> MakePlainObject()
{
    auto object = std::make_unique<PlainObject>();
    bool isOther = false;
    // The flag stays false, but the compiler must now reckon with either type.
    benchmark::DoNotOptimize(isOther);
    object->Components.push_back(isOther ? std::make_unique<OtherPlain>() : std::make_unique<Plain>());
    return object;
}

void VirtualCalls(benchmark::State& state)
{
    std::vector<std::unique_ptr<PlainObject>> objects;
    std::vector<Plain*> tickers;
    // The objects stay where they are on the heap while the vector of their owners grows, so the
    // bare pointers remain valid.
    for (int i = 0; i < CallbackCount; ++i)
        tickers.push_back(objects.emplace_back(MakePlainObject())->Components[0].get());
    for (auto _ : state)
        for (Plain* ticker : tickers)
            ticker->Tick();
}

// Both sides time the making alone; what they made is freed while the clock stands.

void CopyTemplate(benchmark::State& state)
{
    SceneObject& original = SceneObject::Create("counter");
    original.SetActive(false);
    Counter* previous = &original.AddComponent<Counter>();
    for (int i = 1; i < TemplateSize; ++i)
    {
        Counter& next = SceneObject::Create("counter", &original).AddComponent<Counter>();
        // Links each counter to the one made before it, 49 links in all, and moves `previous` on.
        // The first counter has none.
        next.Previous = std::exchange(previous, &next);
    }
    for (auto _ : state)
    {
        SceneObject& copy = Instantiate(original);
        state.PauseTiming();
        copy.Destroy();
        Loop::RunFrame(0);
        state.ResumeTiming();
    }
}

void AllocateByHand(benchmark::State& state)
{
    for (auto _ : state)
    {
        auto root = MakePlainObject();
        // Starts at 1 because the root is the first of the 50. The others hang directly below it,
        // as in the template.
        for (int i = 1; i < TemplateSize; ++i)
            root->Children.push_back(MakePlainObject());
        benchmark::DoNotOptimize(root);
        state.PauseTiming();
        root.reset();
        state.ResumeTiming();
    }
}

struct Row
{
    RECORD(Row)

    int Id = 12345;
    std::string Code = "bike_slot_engine_level";
    float Price = 99.5f;
    std::vector<int> Levels = {1, 2, 3};
};
DESCRIBE(Row, FIELD(Id), FIELD(Code), FIELD(Price), FIELD(Levels));

std::string MegabyteOfRows()
{
    // As many default rows as fit by the length of one: at 80 characters each it would be 12,500.
    // Commas and brackets come on top.
    return Records::ToText(std::vector<Row>(1'000'000 / Records::ToText(Row()).size()));
}

void ReadRecords(benchmark::State& state)
{
    const std::string text = MegabyteOfRows();
    for (auto _ : state)
        benchmark::DoNotOptimize(Records::FromText<std::vector<Row>>(text));
}

void ParseOnly(benchmark::State& state)
{
    const std::string text = MegabyteOfRows();
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::Parse(text));
}

using Bench::Promise;
const Promise promises[] = {
    Promise::Ratio("Scene: 10,000 frame callbacks / virtual calls", FrameCallbacks, VirtualCalls, 2),
    Promise::Ratio("Scene: copying a template of 50 objects / allocating its parts", CopyTemplate, AllocateByHand, 4),
    Promise::Ratio("Records: reading 1 MB of JSON / parsing it into a tree", ReadRecords, ParseOnly, 1.5),
};
}
