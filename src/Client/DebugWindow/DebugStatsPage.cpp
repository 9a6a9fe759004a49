/*
 * Fills a debug page with the display's density, written once at the start, and the facts of the
 * build, written whenever the page is enabled. The frame monitor's advanced readings follow the
 * page: on when it is enabled, off when it is disabled.
 */
#include "Client/DebugWindow/DebugStatsPage.h"

#include "Client/DebugWindow/FrameMonitor.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Device/Device.h"
#include "Runtime/Build/BuildInfo.h"

namespace Game
{
DESCRIBE_TYPE(DebugStatsPage, DebugPage, FIELD(_frameMonitor), FIELD(_dpiLabel), FIELD(_buildInfoText));

namespace
{
std::string ToUtcText(DateTime date)
{
    const std::time_t seconds = ToTimestamp(date);
    std::tm calendar{};
    gmtime_r(&seconds, &calendar);
    char text[32];
    // The returned count becomes the length of the string: "2024-05-01 12:30:00" takes 19 of the
    // 32 characters.
    return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", &calendar)};
}

std::string Describe(const VarnholtBuildInfo& build)
{
    return Format("Client Version: {0}\nCommit: {1}\nBuildNumber: {2}\nBranch: {3}\nBuildTime: {4}\n",
                  BuildInfo::Platform(), build.CommitHash, build.BuildNumber, build.BranchName,
                  ToUtcText(build.BuildTime()));
}
}

void DebugStatsPage::OnStarted()
{
    _dpiLabel->SetText(Format("DPI: {0:0.00}", Device::Display().DotsPerInch));
}

void DebugStatsPage::OnEnabled()
{
    // Without build info the label keeps the text it had.
    if (const VarnholtBuildInfo* build = VarnholtBuildInfo::Instance())
        _buildInfoText->SetPlainText(Describe(*build));
    _frameMonitor->SetShown(FrameMonitor::Module::Advanced, true);
}

void DebugStatsPage::OnDisabled()
{
    if (_frameMonitor)
        _frameMonitor->SetShown(FrameMonitor::Module::Advanced, false);
}
}
