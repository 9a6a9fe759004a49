/*
 * Ties an offer window to a subscription, and holds the player's answer back until the tutorial's
 * time freeze is off.
 */
#include "Client/Missions/Offer/OfferMission.h"

#include "Client/Missions/Offer/AcceptMissionWindow.h"
#include "Client/Tutorial/Gate/TutorialGate.h"

namespace Game
{
Observable<bool> OfferMission(Ref<IWindowManager> windows, Ref<TutorialGate> tutorial, MissionOffer offer)
{
    const auto whenTimeRuns = [tutorial](bool answer) {
        return tutorial->TimeFreeze().When(false).First().Map([answer] { return answer; });
    };
    return Streams::Defer([windows, whenTimeRuns, offer = std::move(offer)] {
        // Inside Defer, so the window opens at each subscribing and not at the call.
        const WindowLease<AcceptMissionWindow> window = windows->Show<AcceptMissionWindow>(offer);
        // Finally also closes the window when the subscriber leaves before an answer.
        return window->ObserveClose().First().ContinueWith(whenTimeRuns).Finally([window] { window.Close(); });
    });
}

bool IsMissionOnOffer(const IWindowManager& windows)
{
    return windows.IsWindowOpened<AcceptMissionWindow>();
}
}
