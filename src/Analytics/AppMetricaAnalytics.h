#pragma once

#include "Analytics/IAnalytics.h"
#include "Engine/Device/LocalServices.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
struct AppMetricaAnalyticsParams
{
    bool IsFirstStart = false;
};

/// Gives the game's events their names and parameters. On a desktop they end in a stand-in and never leave the machine.
class AppMetricaAnalytics final : public InitializableComponent<AppMetricaAnalyticsParams>, public IAnalytics
{
    GAME_COMPONENT(AppMetricaAnalytics, AppMetricaAnalyticsParams)

    void SendTechnical(const std::string& stepName) override;
    void SendTechData() override;
    void SendPopup(const std::string& popUpID, const std::string& showReason, const std::string& result) override;
    void SendError(const std::string& errorName, const std::string& place, const std::string& detail) override;
    void SendErrorEvent(const std::string& type, const std::string& place, const std::string& errorName) override;
    void SendSessionRecovery(const std::string& status) override;

    const LocalAnalyticsService& Service() const { return _service; }

private:
    LocalAnalyticsService _service;
};
}
