/*
 * Composes the text of a label from the modules that are switched on. Frames are counted all the
 * time, and about twice a second the count becomes a frame rate and the text is renewed. Switching
 * a module renews the text at once, with the frame rate of the last count.
 */
#include "Client/DebugWindow/FrameMonitor.h"

#include "Engine/Audio/AudioSource.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/Presentation.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Scene.h"

namespace Game
{
DESCRIBE_TYPE(FrameMonitor, Component, FIELD(_readings));

namespace
{
std::string FrameRateText(double framesPerSecond)
{
    constexpr float Milliseconds = 1000;
    const FrameStatistics& picture = Presentation::Statistics();
    return Format("{0:F0} fps; game {1:F1} ms, picture {2:F1} ms", framesPerSecond, picture.GameSeconds * Milliseconds,
                  picture.DrawSeconds * Milliseconds);
}

std::string MemoryText()
{
    // Whole megabytes, rounded down: 157,286,399 bytes read as 149 MB. The machine's total already
    // comes in megabytes.
    constexpr int64_t Megabyte = 1 << 20;
    return Format("Memory: {0} MB of {1} MB", Device::UsedMemoryBytes() / Megabyte, Device::Machine().MemoryMegabytes);
}

std::string AudioText()
{
    // The sources are searched for anew at each refresh, so this module costs more the more of
    // them there are.
    const std::vector<Ref<AudioSource>> sources = Scene::FindAllAnywhere<AudioSource>();
    const auto playing = std::ranges::count_if(sources, [](const auto& source) { return source->IsPlaying(); });
    return Format("Sounds: {0} of {1} playing", playing, sources.size());
}

std::string AdvancedText()
{
    const MachineFacts& machine = Device::Machine();
    const FrameStatistics& picture = Presentation::Statistics();
    return Format("{0}; {1} x {2}\n{3} x {4}, quality {5}; draw calls: {6}, triangles: {7:N0}", machine.OperatingSystem,
                  machine.ProcessorCount, machine.ProcessorType, Screen::Width(), Screen::Height(),
                  EnumText(picture.Quality), picture.DrawCalls, picture.Triangles);
}
}

// Switches are not counted: one switch-off hides a module however often it was switched on. The
// refresh is also what removes the last module's text, since `OnLateFrame` leaves the label alone
// while the set is empty.
void FrameMonitor::SetShown(Module module, bool isShown)
{
    if (isShown)
        _shown.insert(module);
    else
        _shown.erase(module);
    Refresh();
}

void FrameMonitor::OnLateFrame()
{
    constexpr double SecondsBetweenRefreshes = 0.5;
    ++_frames;
    const double seconds = Time::RealNow() - _countedAt;
    if (seconds < SecondsBetweenRefreshes)
        return;
    // Divides by the time that really passed, not by the nominal half second: 31 frames in 0.52
    // seconds give 59.6. The exchange starts the next count at 0.
    _framesPerSecond = std::exchange(_frames, 0) / seconds;
    _countedAt = Time::RealNow();
    if (!_shown.empty())
        Refresh();
}

void FrameMonitor::Refresh()
{
    std::vector<std::string> readings;
    std::string details;
    // The set is sorted, so the readings follow the order of the enum and not that in which they
    // were switched on. The short ones share the first line; the advanced ones begin below it,
    // even when they are alone.
    for (const Module module : _shown)
        switch (module)
        {
        case Module::FrameRate: readings.push_back(FrameRateText(_framesPerSecond)); break;
        case Module::Memory: readings.push_back(MemoryText()); break;
        case Module::Audio: readings.push_back(AudioText()); break;
        case Module::Advanced: details = "\n" + AdvancedText(); break;
        }
    // Few lines, as the tabs of the debug window begin right below.
    _readings->SetPlainText(Text::Join(readings, "   ") + details);
}
}
