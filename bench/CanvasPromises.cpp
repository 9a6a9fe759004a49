/*
 * Times a frame of two canvases, one with a few changing labels among many still elements and one
 * with a long list that keeps scrolling. Both change something, then run a frame and collect what
 * the overlay would draw, so the measured time covers layout and drawing lists together.
 */
#include "Promise.h"

#include "Engine/Base/Format.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Layout.h"
#include "Engine/Canvas/RecyclingList.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"

namespace
{
using namespace Engine;

// The collected result is handed to the benchmark library, since the compiler might otherwise drop
// work whose result is unused.
void RunAndCollect()
{
    Loop::RunFrame(1.0f / 60);
    benchmark::DoNotOptimize(OverlaySource::CollectAll());
}

/// A rounded box in which a layout places an icon and a label.
Label& AddCard(SceneObject& canvas, int index)
{
    SceneObject& card = SceneObject::Create("Card", &canvas);
    card.AddComponent<Image>().SetCornerRadius(10);
    card.AddComponent<HorizontalLayout>();
    UiRect::Of(card).SetSize({120, 60});
    // Ten cards a row, with the grid roughly centred: card 37 is at 7 * 125 - 560 = 315 and 3 * 65
    // - 290 = -95.
    UiRect::Of(card).SetAnchoredPosition({index % 10 * 125 - 560.0f, index / 10 * 65 - 290.0f});
    SceneObject::Create("Icon", &card).AddComponent<Image>().SetSprite(Catalogue::Get<Sprite>("icons/Coin"));
    Label& label = SceneObject::Create("Amount", &card).AddComponent<Label>();
    label.SetText("1200");
    return label;
}

// Each of the 100 cards counts as three elements: the box, its icon and its label.
void TenOfThreeHundredChange(benchmark::State& state)
{
    constexpr int Cards = 100;
    constexpr int Changing = 10;
    SceneObject& canvas = SceneObject::Create("Canvas");
    canvas.AddComponent<Canvas>();
    canvas.AddComponent<HitTester>();
    std::vector<Ref<Label>> labels;
    for (int i = 0; i < Cards; ++i)
        labels.emplace_back(&AddCard(canvas, i));

    int frame = 0;
    for (auto _ : state)
    {
        ++frame;
        // The same ten labels get a new number in each frame, so no call sets the text that is
        // already there. The remainder keeps them to four digits.
        for (int i = 0; i < Changing; ++i)
            labels[i]->SetText(Format("{0}", (frame + i) % 10'000));
        RunAndCollect();
    }
}

void GalleryScrolls(benchmark::State& state)
{
    constexpr float UnitsPerFrame = 40;
    RecyclingList& list =
        *Instantiate(*Catalogue::Get<SceneObject>("templates/gallery/Window")).FindBelow<RecyclingList>();
    for (auto _ : state)
    {
        // Jumps back to the top once nine tenths are passed, so that the list keeps moving however
        // many frames are timed.
        list.SetScrollPosition(list.ScrollFraction() < 0.9f ? list.ScrollPosition() + UnitsPerFrame : 0);
        RunAndCollect();
    }
}

// An eighth of the four milliseconds that the whole picture may take.
const Bench::Promise promises[] = {
    Bench::Promise::Microseconds("Canvas: a frame of 300 elements, 10 of them changing", TenOfThreeHundredChange, 500),
    Bench::Promise::Microseconds("Canvas: a frame of the gallery scrolling through 10,000 rows", GalleryScrolls, 500),
};
}
