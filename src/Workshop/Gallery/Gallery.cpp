/*
 * Keeps one gallery page in the scene at a time. Buttons, keys and the command-line choice all end
 * in `TurnBy`, which changes the index, the title and the shown object together; `Show` first
 * turns a name into a step.
 */
#include "Workshop/Gallery/Gallery.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Input/Input.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"

namespace Game
{
DESCRIBE(GalleryPage, FIELD(Name), FIELD(Template));
DESCRIBE_TYPE(Gallery, Component, FIELD(_pages), FIELD(_title), FIELD(_previous), FIELD(_next));

namespace
{
const CommandLineOption pageOption("--page", "NAME", "the page that the scene Gallery begins with");
}

void Gallery::TurnBy(int pages)
{
    const int count = static_cast<int>(_pages.size());
    if (count == 0)
        return;
    // The remainder of a negative number is negative in C++, hence the added count: from the first
    // of 5 pages, -1 gives (-1 + 5) % 5 = 4, the last.
    _index = ((_index + pages) % count + count) % count;
    _title->SetPlainText(Format("{0}  ·  {1} of {2}", CurrentPage().Name, _index + 1, count));
    if (_shown)
        _shown->DestroyImmediate();
    _shown = &Instantiate(*Catalogue::Get<SceneObject>(CurrentPage().Template), {.Parent = &GetSceneObject()});
}

void Gallery::Show(std::string_view name)
{
    std::vector<std::string> names;
    for (const GalleryPage& page : _pages)
    {
        // `names` holds the pages passed so far, so its size is this page's index. Subtracting
        // `_index` makes it a step.
        if (Text::EqualsIgnoreCase(page.Name, name))
            return TurnBy(static_cast<int>(names.size()) - _index);
        names.push_back(page.Name);
    }
    throw std::invalid_argument(Format("The gallery has no page \"{0}\", only {1}", name, Text::Join(names, ", ")));
}

void Gallery::OnStarted()
{
    _previous->Clicked().Subscribe([this] { TurnBy(-1); }).AddTo(_subscriptions);
    _next->Clicked().Subscribe([this] { TurnBy(1); }).AddTo(_subscriptions);
    if (pageOption.IsGiven())
        Show(*pageOption.Value());
    else
        TurnBy(0);
}

void Gallery::OnFrame()
{
    if (Input::WasPressed("NextPage"))
        TurnBy(1);
    if (Input::WasPressed("PreviousPage"))
        TurnBy(-1);
}
}
