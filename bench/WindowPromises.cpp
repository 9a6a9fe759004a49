/*
 * Measures the opening of a window of known size, once out of the pool and once from its template,
 * and counts the components that a pooled opening adds. `Stage` writes the template into a
 * temporary folder, lays that over the assets and opens the window, so a measurement starts with
 * an open one. Each round closes it, empties the pool if a first opening is wanted, and opens it
 * again.
 */
#include "Promise.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Windows/TypedWindow.h"
#include "Client/UI/Windows/WindowManager.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Rendering/Overlay.h"
#include "Engine/Scene/Catalogue.h"
#include "WebContent/Content.h"

#include <filesystem>
#include <unistd.h>

namespace
{
using namespace Game;

// Does nothing of its own, so the figures hold the cost of the template and of the window system
// alone.
class BenchWindow final : public TypedWindow<BenchWindow>
{
    OBJECT_TYPE(BenchWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override {}
};
DESCRIBE_TYPE(BenchWindow, Window);

/// A manager whose window is a dialog with 40 localised rows of 5 objects each.
class Stage
{
public:
    Stage()
    {
        std::string rows;
        for (int row = 0; row < 40; ++row)
            rows += R"({"Template": "templates/ui/ListRow", "Components": [{"Type": "UiRect", "Size": [0, 20]},
                        {"Type": "LocalizedText", "Key": "cityloading_title"}]},)";
        Files::Write(_folder + "/templates/windows/BenchWindow.json",
                     R"({"Template": "templates/ui/Dialog", "Components": [{"Type": "BenchWindow"}],
                         "Children": [{"Name": "Panel", "Children": [{"Name": "Body", "Children": [)" +
                         rows + "]}]}]}");
        Paths::SetAssetOverlay(_folder);
        Paths::SetUserData(_folder);

        // Static, so later stages in this process share one loaded content, and the raw pointer
        // handed out below stays valid between them.
        static const std::unique_ptr<Content> content = Content::LoadShipped();
        SceneObject& services = SceneObject::Create("Services");
        ClientDependenciesAsset::Instance().Set(
            {.Content = content.get(), .LocalizationSystem = &services.AddComponent<LocalizationSystem>()});
        _manager.emplace(services.AddComponent<WindowPool>());
        // This opening happens before any timing; once closed, its window is what the pooled case
        // reopens.
        Open();
    }

    ~Stage()
    {
        // The manager goes while the loop and the template folder still exist.
        _manager.reset();
        Loop::Reset();
        Paths::SetAssetOverlay("");
        Files::Remove(_folder);
    }

    /// Up to the triangles of its first picture.
    void Open()
    {
        _manager->Show<BenchWindow>();
        Loop::RunFrame(1.0f / 60);
        benchmark::DoNotOptimize(OverlaySource::CollectAll());
    }

    void Close()
    {
        _manager->TopWindow().Value()->Close();
        // A window may need several frames to close, so frames run until none is reported open.
        while (_manager->IsAnyWindowOpened().Value())
            Loop::RunFrame(1.0f / 60);
    }

    WindowPool& Pool() const { return *_manager->Pool(); }

    /// The next opening has to read and copy the template again.
    void EmptyPool()
    {
        // The order counts: the pool lets go of its windows, a frame passes, and then the
        // catalogue is asked to drop what is unused.
        Pool().Dispose();
        Loop::RunFrame(1.0f / 60);
        Catalogue::ReleaseUnused();
    }

private:
    const std::string _folder = std::filesystem::temp_directory_path() / Format("window-promises-{0}", getpid());
    std::optional<WindowManager> _manager;
};

template <bool IsFirst>
void Opening(benchmark::State& state)
{
    Stage stage;
    for (auto _ : state)
    {
        // Closing and emptying are kept off the clock; `Open` alone is timed.
        state.PauseTiming();
        stage.Close();
        if (IsFirst)
            stage.EmptyPool();
        state.ResumeTiming();
        stage.Open();
    }
}

double ComponentsMadeByReopening()
{
    Stage stage;
    // Inactive objects are included, since a closed window waiting in the pool would otherwise be
    // missed and its reopening counted as new.
    const auto count = [&] { return stage.Pool().GetSceneObject().FindAllBelow<Component>(Inactive::Include).size(); };
    stage.Close();
    const size_t before = count();
    stage.Open();
    return static_cast<double>(count() - before);
}

// The 200 elements are the 40 rows of 5 objects; the dialog around them is not counted.
const auto pooled =
    Bench::Promise::Microseconds("Windows: opening a pooled one of 200 elements", Opening<false>, 1'000);
const auto first = Bench::Promise::Microseconds("Windows: first opening of one of 200 elements", Opening<true>, 20'000);
const auto made =
    Bench::Promise::Amount("Windows: components made by opening a pooled one", ComponentsMadeByReopening, 0, "");
}
