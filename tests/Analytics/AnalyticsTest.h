#pragma once

#include "Analytics/AppMetricaAnalytics.h"
#include "Engine/Device/LocalServices.h"
#include "Shared/UserTest.h"

namespace Testing
{
/// The parameters of each event of that name that this run has reported.
inline std::vector<Engine::Json> ReportedEvents(const std::string& name)
{
    std::vector<Engine::Json> events;
    for (const Engine::Json& request : Engine::LocalServices::Instance().Analytics.Requests())
        if (request.Items()[0] == "ReportEvent" && request.Items()[1] == name)
            events.push_back(request.Items()[2]);
    return events;
}

/// An event with these among its parameters: `Says(R"({"result": "win"})")`.
MATCHER_P(Says, json, "")
{
    const Engine::Json expected = Engine::Json::Parse(json);
    *result_listener << arg.ToText();
    return std::ranges::all_of(expected.Members(), [&](const Engine::Json& member) {
        return arg.Find(member.Name()) && arg[member.Name()].ToText() == member.ToText();
    });
}

/// A signed-in player, and analytics that know of them.
class AnalyticsTest : public UserTest
{
public:
    explicit AnalyticsTest(std::string_view contentJson = "{}") : UserTest(contentJson)
    {
        Analytics.Init({});
        Analytics.SetUser(Me(), *GameData);
    }

    Game::AppMetricaAnalytics& Analytics =
        Engine::SceneObject::Create("Analytics").AddComponent<Game::AppMetricaAnalytics>();
};
}
