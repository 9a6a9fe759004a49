#pragma once

#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Runtime/Game.h"

namespace Game
{
struct GalleryPage
{
    RECORD(GalleryPage)

    std::string Name;
    /// The address of a template; it is loaded only when the page is shown.
    std::string Template;
};

/// Shows what the engine and the game's parts can do, one page at a time, over the street of its scene.
/// Page Up and Page Down turn the pages, as do two buttons, and `--page NAME` chooses the first.
class Gallery final : public Component
{
    OBJECT_TYPE(Gallery)

    /// Goes round at both ends.
    void TurnBy(int pages);
    /// Throws `std::invalid_argument` if there is no such page.
    void Show(std::string_view name);
    const std::vector<GalleryPage>& Pages() const { return _pages; }
    const GalleryPage& CurrentPage() const { return _pages.at(_index); }

private:
    void OnStarted() override;
    void OnFrame() override;

    std::vector<GalleryPage> _pages;
    Ref<Label> _title;
    Ref<Button> _previous;
    Ref<Button> _next;

    int _index = 0;
    Ref<SceneObject> _shown;
    DisposableGroup _subscriptions;
};
}
