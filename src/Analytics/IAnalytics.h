#pragma once

#include <string>

namespace Game
{
class IAnalytics
{
public:
    virtual ~IAnalytics() = default;

    /// A milestone of the start-up.
    virtual void SendTechnical(const std::string& stepName) = 0;
    /// What this machine is made of.
    virtual void SendTechData() = 0;
    virtual void SendPopup(const std::string& popUpID, const std::string& showReason, const std::string& result) = 0;
    /// A fault of the program, for its developers.
    virtual void SendError(const std::string& errorName, const std::string& place, const std::string& detail) = 0;
    /// A mishap that is only counted.
    virtual void SendErrorEvent(const std::string& type, const std::string& place, const std::string& errorName) = 0;
    virtual void SendSessionRecovery(const std::string& status) = 0;
};
}
