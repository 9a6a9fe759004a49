/*
 * Walks through the terms of use window against a local realm: both links are opened and their
 * pages fetched, then the terms are accepted. The browser is redirected into a string, so each
 * press leaves the address that the next fetch reads. The answer is kept in the preferences, which
 * is why a second Ask has nothing to wait for.
 */
#include "Client/Loading/TermsOfUseWindow.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/Http.h"
#include "Engine/Scene/Scene.h"
#include "LocalRealm/Realm.h"
#include "MetaNetwork/AuthResponses.h"
#include "Support/EngineTest.h"
#include "WebContent/TestContent.h"

using namespace Game;
using testing::HasSubstr;

namespace
{
using Terms = Testing::EngineTest;

TEST_F(Terms, LeadToTheRealmsPagesAndAreAskedForOnce)
{
    const LocalRealm::Realm realm;
    const LegalLinks links =
        LegalLinks::Of(Testing::ShippedContent(), {.ContentUrl = realm.AuthUrl() + "content/?t=1"});
    std::string opened;
    // Declared after the string that the redirect writes to, so the redirect is dropped first when
    // the test ends.
    DisposableSlot browser;
    browser = Device::RedirectBrowser([&](const std::string& url) { opened = url; });
    const auto press = [](const std::string& path) {
        Scene::FindAnywhere<TermsOfUseWindow>()->GetSceneObject().FindChild("Panel/" + path)->Find<Button>()->Click();
    };

    // A stored value of 2 does not count as acceptance, so Ask still opens the window.
    Preferences::SetInt(TermsOfUseWindow::TermsOfUseAcceptedKey, 2);
    const Task<> asking = TermsOfUseWindow::Ask(links);
    press("Body/Links/Terms");
    EXPECT_THAT(Await(Http::Fetch({.Url = opened})).Body, HasSubstr("Terms of use"));
    press("Body/Links/Policy");
    EXPECT_THAT(Await(Http::Fetch({.Url = opened})).Body, HasSubstr("Privacy policy"));
    // Reading the pages leaves the question open; it takes the Accept button to complete the task.
    EXPECT_FALSE(asking.IsDone());

    press("Buttons/Accept");
    EXPECT_TRUE(asking.IsDone());
    EXPECT_FALSE(Scene::FindAnywhere<TermsOfUseWindow>());
    // The task is done as soon as it is returned, without a window or a press.
    EXPECT_TRUE(TermsOfUseWindow::Ask(links).IsDone());
}
}
