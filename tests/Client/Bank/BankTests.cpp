/*
 * Plays through paying in the bank: exchanging one currency for another, hints on how to earn one,
 * and buying a bike. A fake link holds each server call until the test answers, refuses or loses
 * it, so the moments in between can be checked. The exchange handler opens windows that the tests
 * press by button name, and the purchase flow notes in a shared list whether it reported or
 * celebrated.
 */
#include "Client/Bank/BankExchangeHandler.h"
#include "Client/Bank/BankExchangeWindow.h"
#include "Client/Bank/BankMiningWindow.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/InterfaceTest.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"

using namespace Game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{
class Bank : public Testing::InterfaceTest
{
protected:
    Bank()
    {
        Client.Content = Data.get();
        Client.User = &Player;
        Client.PurchaseFlow = &Flow;
        Front.InjectUser(Player);
    }

    ~Bank() override
    {
        // The windows are closed while the player and the handler they were opened for still
        // exist; those members are destroyed after this body.
        Owner.Clear();
        Windows.CloseAllWindowsImmediately();
    }

    Window& Top() const { return *Windows.TopModalWindow().Value(); }
    std::string TextAt(const std::string& path) const { return At<Label>(Top(), "Panel/Body/" + path).ShownText(); }

    void Press(const std::string& button) const
    {
        // Settles before the click so that the button is ready, and after it so that its effects
        // can be checked.
        Settle();
        At<Button>(Top(), "Panel/Buttons/" + button).Click();
        Settle();
    }

    void Reply(const std::string& sections)
    {
        Link.Answer("{\"diff\":{" + sections + "}}");
        Settle();
    }

    /// For 600 soft.
    Task<PurchaseOutcome> BuyBike()
    {
        // The task belongs to Buyer, so clearing that group plays the part of a buyer whose window
        // has closed.
        return Flow
            .Buy({.Price = {{"soft", 600}},
                  .Call = [this] { return Player.Bikes().BuyBike(2); },
                  .IsDone = [this] { return Player.Bikes().IsBikeAlreadyBought(2); },
                  .LoaderAnchor = &BuyButton,
                  .Celebrate = [this] { Happened.push_back("celebrated"); },
                  .Report = [this] { Happened.push_back("reported"); }})
            .AddTo(Buyer);
    }

    static constexpr const char* BikeOwned = R"("bikes":{"availableBikes":[{"id":2}]})";

    // Ten hard buy three soft. The currency "none" has neither an exchange nor a usable hint, as
    // its description is the text "null".
    std::unique_ptr<Content> Data = Testing::ContentWith(R"({
        "money": [{"Code": "soft", "Exchanges": [{"SourceMoneyCode": "hard", "SourceAmount": 10, "TargetAmount": 3}]},
                  {"Code": "hard", "MiningDescriptionCode": "Do tasks"}, {"Code": "like", "MiningDescriptionCode": "Jump"},
                  {"Code": "none", "MiningDescriptionCode": "null"}],
        "bikes": [{"Id": 2, "BikePrices": [{"MoneyCode": "soft", "MoneyAmount": 600}]}]})");
    // Each of these takes the ones above it, so their order matters.
    User Player{"me", Front, *Data, nullptr, ServerTime};
    BankExchangeHandler Handler{Player, *Data, Windows};
    PurchaseFlow Flow{Player, Handler, Front};
    SceneObject& BuyButton = SceneObject::Create("Buy");
    std::vector<std::string> Happened;
    DisposableGroup Buyer;
};

TEST_F(Bank, OffersTheNextCurrencyOnlyAfterAnExchangeThatCoveredTheFirst)
{
    SetBalance("soft", 93);
    SetBalance("hard", 30);
    SetBalance("like", 10);
    // Soft is short by 100 - 93 = 7, which costs 7 * 10 / 3 = 23.3 hard, rounded up to 24. Like is
    // short by 50 - 10 = 40 and can only be earned.
    const Price price{{"soft", 100}, {"like", 50}};

    const Task<> cancelled = Handler.TryRefill(price);
    EXPECT_EQ(TextAt("Offer/Get/Amount"), "7");
    EXPECT_EQ(TextAt("Offer/Give/Amount"), "24");
    Press("Cancel");
    EXPECT_TRUE(cancelled.IsDone());

    const Task<> refused = Handler.TryRefill(price);
    Press("Exchange");
    Link.Answer(R"({"error":"NO"})");
    Settle();
    EXPECT_TRUE(refused.IsDone());
    // A refused exchange ends the whole refill, so no hint for the second currency follows.
    EXPECT_FALSE(Windows.TopModalWindow().Value());
    TakeErrors();

    const Task<> exchanged = Handler.TryRefill(price);
    Press("Exchange");
    // The second press comes while the first call is unanswered and must not send another.
    Press("Exchange");
    EXPECT_EQ(Link.Calls.size(), 1u);
    Reply(MoneySection("soft", 100));
    ASSERT_TRUE(Windows.IsWindowOpened<BankMiningWindow>());
    EXPECT_EQ(TextAt("Hint/Texts/Count"), "40");
    Press("Continue");
    EXPECT_TRUE(exchanged.IsDone());
}

TEST_F(Bank, OpensNothingForWhatIsAffordableOrCannotBeHad)
{
    EXPECT_TRUE(Handler.TryRefill({{"soft", 0}}).IsDone());
    // One currency that cannot be had makes the price hopeless, so there is no hint for the other
    // either.
    EXPECT_TRUE(Handler.TryRefill({{"none", 5}, {"like", 5}}).IsDone());
    EXPECT_FALSE(Windows.IsAnyWindowOpened().Value());
}

TEST_F(Bank, TellsHowToEarnWhatAnExchangeWouldCost)
{
    const Task<bool> attempt = Handler.TryRefill("soft", 3);
    // There is no hard to pay with, so instead of calling the server the button leads on to the
    // hint for hard.
    Press("Exchange");
    EXPECT_EQ(TextAt("Description"), "Do tasks");
    Press("Continue");
    EXPECT_THAT(Link.Calls, IsEmpty());
    EXPECT_FALSE(attempt.Result());
}

TEST_F(Bank, SellsOneThingAtATimeAndCelebratesOnlySuccess)
{
    SetBalance("soft", 600);
    const Task<PurchaseOutcome> failed = BuyBike();
    EXPECT_EQ(BuyBike().Result(), PurchaseOutcome::Busy);
    EXPECT_EQ(Link.Calls.size(), 1u);
    EXPECT_TRUE(BuyButton.FindBelow<LoaderView>());
    // An empty answer stands for a lost reply. The flow then asks the server once more and fails
    // the purchase only when the bike is still missing after that.
    Link.Answer(std::nullopt);
    EXPECT_FALSE(failed.IsDone()) << "the server may have sold it";
    EXPECT_EQ(BuyBike().Result(), PurchaseOutcome::Busy);
    EXPECT_EQ(Link.Answer(), "get_time {}");
    RunSeconds(0.3f);
    EXPECT_EQ(failed.Result(), PurchaseOutcome::Failed);
    EXPECT_FALSE(BuyButton.FindBelow<LoaderView>());
    EXPECT_TRUE(Windows.IsWindowOpened<NotificationWindow>());
    EXPECT_THAT(Happened, IsEmpty());

    // The reply is lost, but the state has heard of the bike.
    const Task<PurchaseOutcome> bought = BuyBike();
    // The state is updated before the reply is lost, so IsDone is already true and the purchase
    // counts as bought.
    Apply(BikeOwned);
    Link.Answer(std::nullopt);
    EXPECT_EQ(bought.Result(), PurchaseOutcome::Bought);
    EXPECT_THAT(Happened, ElementsAre("reported", "celebrated"));

    SetBalance("soft", 600);
    EXPECT_EQ(BuyBike().Result(), PurchaseOutcome::Busy) << "the second half of a double click";
    // A finished purchase blocks the next one for a short while, which is over after 0.6 seconds.
    RunSeconds(0.6f);
    EXPECT_NE(BuyBike().Result(), PurchaseOutcome::Busy);
}

TEST_F(Bank, StillReportsAPurchaseWhoseBuyerHasGone)
{
    SetBalance("soft", 600);
    BuyBike();
    // Takes the loader away but not the call, so the flow stays busy until the server answers. The
    // purchase is then reported, but not celebrated.
    Buyer.Clear();
    EXPECT_FALSE(BuyButton.FindBelow<LoaderView>());
    EXPECT_EQ(BuyBike().Result(), PurchaseOutcome::Busy);
    Reply(BikeOwned);
    EXPECT_THAT(Happened, ElementsAre("reported"));
}
}
