/*
 * Times a thousand copies taken from a TemplatePool and given back, against Init and Dispose alone
 * on copies that exist throughout. The ratio thus shows what the pool itself adds. Each timed turn
 * on either side ends with one frame, so that this work weighs on both.
 */
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Instantiate.h"
#include "Promise.h"
#include "Runtime/TemplatePool.h"

namespace
{
using namespace Game;

constexpr int Copies = 1000;

// The property is only pointed to: it must be set, as Init follows the pointer unchecked, and must
// outlive the marks' subscriptions.
struct PooledMarkParams
{
    const ReactiveProperty<float>* Zoom = nullptr;
};

/// As small as the game's pooled views come: it follows one property and the frames.
class PooledMark : public InitializableComponent<PooledMarkParams>
{
    GAME_COMPONENT(PooledMark, PooledMarkParams)

protected:
    // Runs anew on every turn for the same object, so both subscriptions are handed to
    // Disposables() instead of piling up from turn to turn.
    void Init() override
    {
        InputParams().Zoom->Subscribe([this](float zoom) { _size = zoom; }).AddTo(Disposables());
        Streams::EveryLateFrame().Subscribe([this] { _size += 1; }).AddTo(Disposables());
    }

private:
    float _size = 0;
};
DESCRIBE_TYPE(PooledMark, Component);

void TakeAndReturn(benchmark::State& state)
{
    const ReactiveProperty<float> zoom;
    const PooledMark& original = SceneObject::Create("Mark").AddComponent<PooledMark>();
    TemplatePool& pool = SceneObject::Create("Pool").AddComponent<TemplatePool>();
    SceneObject& map = SceneObject::Create("Map");
    // Done before the clock starts, with as many copies as one turn takes at once.
    pool.Prewarm(original, Copies);
    std::vector<PooledMark*> marks(Copies);
    for (auto _ : state)
    {
        for (PooledMark*& mark : marks)
            mark = &pool.Get(original, {&zoom}, &map);
        for (PooledMark* mark : marks)
            mark->Dispose();
        Loop::RunFrame(0);
    }
    Loop::Reset();
}

void InitAndDispose(benchmark::State& state)
{
    const ReactiveProperty<float> zoom;
    const PooledMark& original = SceneObject::Create("Mark").AddComponent<PooledMark>();
    std::vector<PooledMark*> marks(Copies);
    for (PooledMark*& mark : marks)
        mark = &Instantiate(original);
    for (auto _ : state)
    {
        for (PooledMark* mark : marks)
            mark->Init({&zoom});
        for (PooledMark* mark : marks)
            mark->Dispose();
        Loop::RunFrame(0);
    }
    Loop::Reset();
}

const auto pooling =
    Bench::Promise::Ratio("Runtime: 1,000 pooled copies / their Init and Dispose", TakeAndReturn, InitAndDispose, 1.5);
}
