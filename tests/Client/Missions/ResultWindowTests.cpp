#include "Client/Missions/MissionWindowTest.h"
#include "Client/Missions/Windows/MissionCancelWindow.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Client/UI/Currency/MetaMoneyView.h"
#include "Engine/Input/Input.h"

using namespace Game;
using testing::ElementsAre;
using Testing::Says;
using testing::SizeIs;

namespace
{
class MissionRewards : public Testing::MissionWindowTest
{
protected:
    void Show(MissionRewardsWindowParams params)
    {
        Shown = Windows.Show<MissionRewardsWindow>(std::move(params));
        Shown->OnAddReward()
            .Subscribe([this](const TakenMissionReward& taken) {
                Heard.push_back(
                    Format("{0} {1}{2}", taken.Money.Amount, taken.Money.Code, taken.IsVideoWatched ? " watched" : ""));
            })
            .AddTo(Owner);
        Shown->OnNextButtonClicked().Subscribe([this] { Heard.push_back("next"); }).AddTo(Owner);
        Shown->OnGarageButtonClicked().Subscribe([this] { Heard.push_back("garage"); }).AddTo(Owner);
        Settle();
    }

    const std::vector<MissionRewardLine> Lines = {{"Base", "soft", 150}, {"Points", "like", 9}, {"Time", "soft", 25}};
    WindowLease<MissionRewardsWindow> Shown;
    std::vector<std::string> Heard;
};

TEST_F(MissionRewards, TotalEachCurrencyAndAnAdvertRaisesOnlyTheFirst)
{
    Show({.Rewards = Lines});
    EXPECT_THAT(TextsAt("Body/Total/Sums"), ElementsAre("175", "9"));

    Press("Advert");
    EXPECT_EQ(Adverts.AskedFor, (RewardMoney{"soft", 88}));
    Adverts.Ended.Execute(true);
    RunSeconds(1.5f);
    EXPECT_THAT(TextsAt("Body/Lines"), ElementsAre("Base", "225", "Points", "9", "Time", "37"));
    EXPECT_THAT(TextsAt("Body/Total/Sums"), ElementsAre("262", "9"));
    EXPECT_THAT(Buttons(), ElementsAre("Ok"));

    Press("Ok");
    EXPECT_THAT(Heard, ElementsAre("262 soft watched"));
    EXPECT_THAT(Testing::ReportedEvents("result_window").back(),
                Says(R"({"result": "get_x2", "reward_type": "soft", "reward_value": 262})"));
}

TEST_F(MissionRewards, PromiseWhatTheDayStillAllowsForAnAdvert)
{
    Apply(R"("videoAds":{"adSoftCurrencyReward":70,"adStyleCurrencyReward":10})");
    Show({.Rewards = Lines});
    EXPECT_THAT(TextsAt("Buttons/Advert"), ElementsAre("+30 for an advert"));
    Press("Advert");
    Adverts.Ended.Execute(true);
    RunSeconds(1.5f);
    EXPECT_THAT(TextsAt("Body/Total/Sums"), ElementsAre("205", "9"));
    Press("Ok");

    Show({.Rewards = {{"Points", "like", 9}}});
    EXPECT_THAT(Buttons(), ElementsAre("Ok"));
}

TEST_F(MissionRewards, StayAsTheyAreAfterAnAdvertThatWasBrokenOff)
{
    Show({.Rewards = Lines});
    Press("Advert");
    Adverts.Ended.Execute(false);
    Shown->OnHardwareCloseButtonClicked();
    Shown->OnHardwareCloseButtonClicked();
    Settle();
    EXPECT_THAT(Heard, ElementsAre("175 soft"));
    EXPECT_THAT(Testing::ReportedEvents("result_window").back(), Says(R"({"result": "leave", "reward_value": 175})"));
}

TEST_F(MissionRewards, LeadOnInACampaignAndOfferNoAdvertBetweenItsMissionsOrEarlyInTheTutorial)
{
    Show({.Rewards = Lines, .IsCampaignMission = true, .HaveNextMission = [] { return true; }});
    EXPECT_THAT(Buttons(), ElementsAre("Garage", "Next"));
    Press("Next");

    Show({.Rewards = Lines, .IsCampaignMission = true});
    EXPECT_THAT(Buttons(), ElementsAre("Advert", "Garage"));
    Press("Garage");
    EXPECT_THAT(Heard, ElementsAre("next", "175 soft", "garage", "175 soft"));

    Show({.Rewards = Lines, .IsCampaignMission = true});
    Settle();
    Input::Send::Tap(Key::Escape);
    Settle();
    EXPECT_FALSE(Shown);
    EXPECT_THAT(Heard, SizeIs(5)) << "the key takes the reward as well";

    Tutorial.Begin();
    Tutorial.SetStep(TutorialIndex::Nitro - 1);
    Show({.Rewards = Lines});
    EXPECT_THAT(Buttons(), ElementsAre("Ok"));
}

TEST_F(MissionRewards, HoldTheBalanceBackUntilTheyHaveClosed)
{
    auto& balance = Make<MetaMoneyView>("templates/ui/Balance");
    balance.Init({"soft"}).AddTo(Owner);
    Show({.Rewards = Lines, .SoftMoneyView = &balance});
    SetBalance("soft", 175);
    RunSeconds(1);
    EXPECT_EQ(At<Label>(balance, "Text").GetText(), "0");

    Press("Ok");
    RunSeconds(1);
    EXPECT_EQ(At<Label>(balance, "Text").GetText(), "175");
}

using MissionQuestions = Testing::MissionWindowTest;

TEST_F(MissionQuestions, OnlyTheConfirmButtonGivesAMissionUp)
{
    std::vector<bool> answers;
    for (const std::string button : {"Confirm", "", "Cancel"})
    {
        const auto window = Windows.Show<MissionCancelWindow>({{"Delivery", "Food"}, "cancel"});
        window.OnClosed().Subscribe([&, window] { answers.push_back(window->IsConfirmed()); }).AddTo(Owner);
        EXPECT_THAT(TextsAt("Body/Verdict/Texts/Main"), ElementsAre("Delivery: Food"));
        if (button.empty())
            window->OnHardwareCloseButtonClicked();
        else
            Press(button);
        Settle();
    }
    EXPECT_THAT(answers, ElementsAre(true, false, false));
    EXPECT_THAT(PopupResults("cancel"), ElementsAre("show", "accept", "show", "show", "reject"));
}

TEST_F(MissionQuestions, TheFailureOfACampaignIsLeftOnlyByItsButtons)
{
    const auto campaign = Windows.Show<MissionFailureWindow>({{"Tail"}, "Lost", true});
    const Testing::Counter repeats(campaign->OnRepeatButtonClicked());
    EXPECT_THAT(TextsAt("Body"), ElementsAre("Mission", "Tail", "Lost"));
    campaign->OnHardwareCloseButtonClicked();
    Settle();
    ASSERT_TRUE(campaign);
    EXPECT_THAT(Buttons(), ElementsAre("Garage", "Repeat"));
    Press("Repeat");
    EXPECT_EQ(repeats.Count, 1);

    const auto plain = Windows.Show<MissionFailureWindow>({{"Delivery", "Food"}, "Late"});
    EXPECT_THAT(TextsAt("Body"), ElementsAre("Delivery", "Food", "Late"));
    EXPECT_THAT(Buttons(), ElementsAre("Ok"));
    plain->OnHardwareCloseButtonClicked();
    Settle();
    EXPECT_FALSE(plain);

    Windows.Show<MissionFailureWindow>({.Mission = {"Tail"}, .FailureReasonCode = "Lost", .CanRepeat = true});
    EXPECT_THAT(Buttons(), ElementsAre("Leave", "Repeat"));
}
}
