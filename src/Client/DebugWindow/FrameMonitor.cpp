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
    constexpr int64_t Megabyte = 1 << 20;
    return Format("Memory: {0} MB of {1} MB", Device::UsedMemoryBytes() / Megabyte, Device::Machine().MemoryMegabytes);
}

std::string AudioText()
{
    const std::vector<Ref<AudioSource>> sources = Scene::FindAllAnywhere<AudioSource>();
    const auto playing = std::ranges::count_if(sources, [](const auto& source) { return source->IsPlaying(); });
    return Format("Sounds: {0} of {1} playing", playing, sources.size());
}

std::string AdvancedText()
{
    const MachineFacts& machine = Device::Machine();
    const FrameStatistics& picture = Presentation::Statistics();
    const std::string lines[] = {
        Format("{0}; {1} x {2}", machine.OperatingSystem, machine.ProcessorCount, machine.ProcessorType),
        Format("{0} x {1}, quality {2}", Screen::Width(), Screen::Height(), EnumText(picture.Quality)),
        Format("Draw calls: {0}, triangles: {1:N0}", picture.DrawCalls, picture.Triangles),
    };
    return Text::Join(lines, "\n");
}
}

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
    if (!_shown.empty() && Time::RealNow() - _refreshedAt >= SecondsBetweenRefreshes)
        Refresh();
}

void FrameMonitor::Refresh()
{
    const double seconds = Time::RealNow() - std::exchange(_refreshedAt, Time::RealNow());
    const double framesPerSecond = seconds > 0 ? std::exchange(_frames, 0) / seconds : 0;
    std::vector<std::string> lines;
    for (const Module module : _shown)
        switch (module)
        {
        case Module::FrameRate: lines.push_back(FrameRateText(framesPerSecond)); break;
        case Module::Memory: lines.push_back(MemoryText()); break;
        case Module::Audio: lines.push_back(AudioText()); break;
        case Module::Advanced: lines.push_back(AdvancedText()); break;
        }
    _readings->SetPlainText(Text::Join(lines, "\n"));
}
}
