#pragma once

#include "Analytics/AnalyticsTest.h"
#include "Client/InterfaceTest.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Engine/Base/Format.h"
#include "Shared/User/IAdvertSystem.h"
#include "Shared/User/RewardMoney.h"

namespace Testing
{
/// Adverts that end when the test says so.
struct HeldAdverts final : Game::IAdvertSystem
{
    bool IsAdvertReady() const override { return true; }
    Engine::Task<Engine::ConsentState> Init() override { return Engine::Task<Engine::ConsentState>::FromResult({}); }
    void SetConsentState(bool) override {}
    Engine::Task<> LoadAdvert() override { return {}; }
    Engine::Observable<bool> ShowAdvert(const Game::AdvertCustomData& reward) override
    {
        const auto& [code, amount] = reward;
        AskedFor = {code, amount};
        return Ended;
    }
    void ShowDebugger() override {}

    Game::RewardMoney AskedFor;
    Engine::ReactiveCommand<bool> Ended;
};

/// For dialogs that report to analytics. Paths begin below the panel of the uppermost window.
class MissionWindowTest : public InterfaceTest
{
protected:
    MissionWindowTest() : InterfaceTest(&Adverts)
    {
        auto& analytics = Engine::SceneObject::Create("Analytics").AddComponent<Game::AppMetricaAnalytics>();
        analytics.Init({}).AddTo(Owner);
        analytics.SetUser(Me, *GameData);
        Client.Analytics = &analytics;
        Client.Tutorial = &Tutorial;
    }

    ~MissionWindowTest() override { Windows.CloseAllWindowsImmediately(); }

    Engine::SceneObject& Part(const std::string& path) const
    {
        return *Engine::Ref(Windows.TopWindow().Value()->GetSceneObject().FindChild("Panel/" + path));
    }

    std::vector<std::string> TextsAt(const std::string& path) const
    {
        std::vector<std::string> texts;
        for (const auto& label : Part(path).FindAllBelow<Engine::Label>())
            texts.push_back(label->GetText());
        return texts;
    }

    /// The names of those that are shown.
    std::vector<std::string> Buttons() const
    {
        std::vector<std::string> names;
        for (const auto& button : Part("Buttons").FindAllBelow<Engine::Button>())
            names.push_back(button->GetSceneObject().Name());
        return names;
    }

    void Press(const std::string& button) const
    {
        Settle();
        Part("Buttons/" + button).Find<Engine::Button>()->Click();
        Settle();
    }

    static std::vector<std::string> PopupResults(const std::string& popupId)
    {
        std::vector<std::string> results;
        for (const Engine::Json& event : ReportedEvents("pop_up"))
            if (event["pop_up_id"] == popupId)
                results.push_back(event["result"].AsText());
        return results;
    }

    HeldAdverts Adverts;
    Game::TutorialGate Tutorial;
};
}
