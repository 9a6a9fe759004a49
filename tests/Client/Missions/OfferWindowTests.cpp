#include "Client/Missions/MissionWindowTest.h"
#include "Client/Missions/Offer/AcceptMissionWindow.h"

using namespace Game;
using testing::ElementsAre;

namespace
{
using MissionOffers = Testing::MissionWindowTest;

TEST_F(MissionOffers, AreAnsweredExactlyOnceHoweverTheyEnd)
{
    using Lease = WindowLease<AcceptMissionWindow>;
    const std::function<void(const Lease&)> endings[] = {
        [](const Lease& window) {
            window->TutorialAcceptTarget().Press();
            window->OnHardwareCloseButtonClicked();
        },
        [this](const Lease&) { Press("Reject"); },
        [](const Lease& window) { window->OnHardwareCloseButtonClicked(); },
        [](const Lease& window) { window.Close(); },
        [this](const Lease&) { Windows.CloseAllWindowsImmediately(); },
    };
    std::vector<bool> answers;
    for (const auto& end : endings)
    {
        const Lease window = Windows.Show<AcceptMissionWindow>({.Type = MissionType::Follow});
        window->ObserveClose().Subscribe([&](bool isAccepted) { answers.push_back(isAccepted); }).AddTo(Owner);
        Settle();
        end(window);
        Settle();
        EXPECT_FALSE(window);
    }
    EXPECT_THAT(answers, ElementsAre(true, false, false, false, false));
    EXPECT_THAT(PopupResults("quest_pursuit_start"),
                ElementsAre("show", "accept", "show", "reject", "show", "show", "show"));
}

TEST_F(MissionOffers, ShowOnlyWhatAppliesAndNothingOfTheOfferBefore)
{
    const std::string facts = "Body/Columns/Facts/";
    Windows.Show<AcceptMissionWindow>(
        {.BaseReward = {{"soft", 400}},
         .BonusReward = {{"hard", 5}},
         .Widgets = {EndPointsWidgetParams{3}, BonusRewardWidgetParams{{"soft", 120}},
                     BonusRewardWidgetParams{{"soft", 264}, "quest_stunter_fee"}, FastTrackDepthWidgetParams{1, 4}}});
    EXPECT_THAT(TextsAt(facts + "List"), ElementsAre("Addresses", "3", "Checkpoints", "1/4"));
    EXPECT_THAT(TextsAt(facts + "Rewards"),
                ElementsAre("Reward", "400", "First time", "5", "Bonus up to", "120", "Your pay", "264"));
    Press("Reject");

    Windows.Show<AcceptMissionWindow>({.BonusReward = {{"hard", 0}},
                                       .Widgets = {DurationWidgetParams{0}, MechanismInfoViewParams{-1},
                                                   StuntTypeWidgetParams{}, EndPointsWidgetParams{1}}});
    Settle();
    EXPECT_THAT(TextsAt(facts + "List"), ElementsAre("Addresses", "1"));
    EXPECT_THAT(TextsAt(facts + "Rewards"), testing::IsEmpty());
}
}
