#include "Analytics/AppMetricaAnalytics.h"

#include "Engine/Base/Time.h"
#include "Engine/Device/Device.h"

namespace Game
{
DESCRIBE_TYPE(AppMetricaAnalytics, Component);

void AppMetricaAnalytics::SendTechnical(const std::string& stepName)
{
    _service.ReportEvent("technical", Json::Object({{"step_name", stepName},
                                                    {"first_start", InputParams().IsFirstStart},
                                                    {"time_since_application_start", Time::RealNow()}}));
}

void AppMetricaAnalytics::SendTechData()
{
    const MachineFacts& machine = Device::Machine();
    const DisplayFacts& display = Device::Display();
    _service.ReportEvent("tech_data", Json::Object({{"memory", machine.MemoryMegabytes},
                                                    {"graphics_memory", display.GraphicsMemoryMegabytes},
                                                    {"graphics_name", display.GraphicsName},
                                                    {"processor_name", machine.ProcessorType},
                                                    {"processor_cores", machine.ProcessorCount},
                                                    {"processor_frequency", machine.ProcessorMegahertz}}));
}

void AppMetricaAnalytics::SendPopup(const std::string& popUpID, const std::string& showReason,
                                    const std::string& result)
{
    _service.ReportEvent("pop_up",
                         Json::Object({{"pop_up_id", popUpID}, {"show_reason", showReason}, {"result", result}}));
}

void AppMetricaAnalytics::SendError(const std::string& errorName, const std::string& place, const std::string& detail)
{
    _service.ReportError("errors",
                         Json::Object({{"place", place}, {"error_name", errorName}, {"detail", detail}}).ToText());
}

void AppMetricaAnalytics::SendErrorEvent(const std::string& type, const std::string& place,
                                         const std::string& errorName)
{
    _service.ReportEvent("errors", Json::Object({{"type", type}, {"place", place}, {"error_name", errorName}}));
}

void AppMetricaAnalytics::SendSessionRecovery(const std::string& status)
{
    _service.ReportEvent("session_recovery", Json::Object({{"action", status}}));
}
}
