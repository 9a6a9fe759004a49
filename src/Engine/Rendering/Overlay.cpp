#include "Engine/Rendering/Overlay.h"

#include "Engine/Base/LogSink.h"

namespace Engine
{
namespace
{
constinit std::vector<void (*)(OverlayFrame&)> sources;
}

OverlaySource::OverlaySource(void (*collect)(OverlayFrame&))
{
    sources.push_back(collect);
}

OverlayFrame OverlaySource::CollectAll()
{
    OverlayFrame frame;
    for (const auto collect : sources)
        LogSink::Guard([&] { collect(frame); });
    return frame;
}
}
