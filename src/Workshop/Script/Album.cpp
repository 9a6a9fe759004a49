#include "Workshop/Script/Album.h"

#include "Client/ClientDependenciesAsset.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "WebContent/Content.h"
#include "WebContent/LanguageProvider.h"
#include "Workshop/Script/TextFaults.h"

#include <set>

namespace Game
{
namespace
{
constexpr double SecondsBetweenLooks = 0.1;
/// By then what comes in has arrived, and lists have filled.
constexpr double SecondsUntilSettled = 0.8;
constexpr float LeastAlpha = 0.3f;

constexpr std::string_view DisplayName = "Hud";
/// The regions of the riding display whose parts come and go, and those that come and go themselves.
constexpr std::string_view RegionsWithParts[] = {"Activity", "Goals"};
constexpr std::string_view PassingRegions[] = {"Collected", "StuntCheck", "Score", "Chat", "OnFoot"};

/// "Hud", or "Hud-Part" for what is not always there.
std::string PartOfDisplay(const SceneObject& display, const SceneObject& object)
{
    const std::vector<std::string> path = Text::Split(object.Path().substr(display.Path().size()), '/');
    const auto at = [&](size_t depth) { return depth < path.size() ? path[depth] : ""; };
    std::string part;
    // The button that opens the menu is always there.
    if (at(1) == "Markers" || std::ranges::count(path, "MenuButton"))
        part = "";
    else if (at(1) != "Safe")
        part = at(1);
    else if (std::ranges::count(RegionsWithParts, at(2)))
        part = at(3);
    else if (std::ranges::count(PassingRegions, at(2)))
        part = at(2);
    return part.empty() ? std::string(DisplayName) : Format("{0}-{1}", DisplayName, part);
}

/// A window by its class, a part of the riding display, or else the canvas. Empty for a window on its way, and for what
/// lies under a dialog.
std::string SubjectOf(const SceneObject& object)
{
    const Ref<IWindowManager> windows = ClientDependenciesAsset::Instance().WindowManager;
    const Ref<Window> dialog = windows ? windows->TopModalWindow().Value() : Ref<Window>();
    if (const Window* window = object.FindAbove<Window>())
    {
        const bool isUnder = dialog && window->SortingLayer() < dialog->SortingLayer();
        return window->State().Value() == WindowState::Shown && !isUnder ? std::string(window->WindowName()) : "";
    }
    if (const WorldUiProvider* display = object.FindAbove<WorldUiProvider>())
        return dialog ? "" : PartOfDisplay(display->GetSceneObject(), object);
    return Canvas::RootOf(object)->GetSceneObject().Name();
}

std::set<std::string> SubjectsInView()
{
    std::set<std::string> subjects;
    const DrawOrder order(CanvasSpace::Screen);
    for (const DrawOrder::Layer& layer : order.Layers())
        for (const DrawOrder::Item& item : layer.Items)
            if (item.Alpha * item.Graphic->GetColor().A >= LeastAlpha)
                subjects.insert(SubjectOf(item.Graphic->GetSceneObject()));
    subjects.erase("");
    return subjects;
}

bool IsInView(const std::string& name)
{
    return SubjectsInView().contains(name);
}

/// While it is open, nobody rides, so that it costs a journey nothing to look at it for longer.
bool IsTopWindow(const std::string& name)
{
    const auto isIt = [&](const Ref<Window>& window) { return window && window->WindowName() == name; };
    const Ref<IWindowManager> windows = ClientDependenciesAsset::Instance().WindowManager;
    return windows && (isIt(windows->TopModalWindow().Value()) || isIt(windows->TopFullScreenWindow().Value()));
}
}

std::unique_ptr<Album> Album::Open(const std::string& run, std::function<void()> runFrame)
{
    const char* folder = std::getenv("ALBUM");
    if (!folder)
        return nullptr;
    std::unique_ptr<Album> album(new Album);
    album->_folder = folder;
    album->_suite = run.substr(0, run.find('/'));
    album->_test = Text::Replace(run, "/", ".");
    album->_runFrame = std::move(runFrame);
    return album;
}

Album::~Album()
{
    std::string list;
    for (const auto& [fault, picture] : _faults)
        list += picture + ": " + fault + "\n";
    if (!list.empty())
        Files::Write(Format("{0}/faults/{1}.txt", _folder, _test), list);
}

void Album::Look()
{
    const double now = Time::RealNow();
    const ClientServices& client = ClientDependenciesAsset::Instance();
    if (now < _nextLook || !client.LocalizationSystem)
        return;
    _nextLook = now + SecondsBetweenLooks;

    const std::map<std::string, Subject> before = std::exchange(_subjects, {});
    for (const std::string& name : SubjectsInView())
    {
        const auto known = before.find(name);
        Subject& subject = _subjects[name] = known == before.end() ? Subject{now} : known->second;
        const bool isSettled = now >= subject.Since + SecondsUntilSettled;
        // At once, as some leave soon; and again when all of it is there.
        if (known == before.end() || isSettled != subject.IsSettled)
            Photograph(name, isSettled);
        subject.IsSettled = isSettled;
    }
}

void Album::Photograph(const std::string& name, bool isSettled)
{
    // One good picture of each suite is enough.
    const std::string done = Format("{0}/{1}/{2}.txt", _folder, name, _suite);
    if (Files::Exists(done))
        return;
    bool isWhole = TakePictures(name);
    // The script's next step may close a window before all of it is there.
    if (!isSettled && IsTopWindow(name))
    {
        for (const double end = Time::RealNow() + SecondsUntilSettled; Time::RealNow() < end && IsInView(name);)
            _runFrame();
        isWhole = TakePictures(name);
        isSettled = true;
    }
    if (isSettled && isWhole)
        Files::WriteIfMissing(done, _test);
}

bool Album::TakePictures(const std::string& name)
{
    const bool isDisplay = name.starts_with(DisplayName);
    const auto isOfSubject = [&](const DrawOrder::Item& item) {
        const std::string subject = SubjectOf(item.Graphic->GetSceneObject());
        return isDisplay ? subject.starts_with(DisplayName) : subject == name;
    };
    bool isWhole = true;
    const std::string usualLanguage = LanguageProvider::Code();
    const Vector2 usualSize = Screen::Size();
    for (const WebContent::Language* language : ClientDependenciesAsset::Instance().LocalizationSystem->Languages())
    {
        LanguageProvider::ChangeLanguage(std::string(language->Code));
        for (const auto& [shape, width] : {std::pair("16x9", 1280), std::pair("20x9", 1600), std::pair("4x3", 960)})
        {
            Screen::SetSize(width, Screen::DefaultHeight);
            _runFrame();
            isWhole = isWhole && IsInView(name);
            if (!isWhole)
                break;
            const std::string picture = Format("{0}/{1}-{2}-{3}.png", name, _suite, language->Code, shape);
            Renderer::SavePicture(_folder + "/" + picture);
            for (const std::string& fault : FindTextFaults(language->Code, isOfSubject))
                _faults.try_emplace(fault, picture);
        }
    }
    Screen::SetSize(static_cast<int>(usualSize.X), static_cast<int>(usualSize.Y));
    LanguageProvider::ChangeLanguage(usualLanguage);
    _runFrame();
    return isWhole;
}
}
