/*
 * Checks how requests for an icon on one Image replace, cancel and clear each other. A request
 * returns a Disposable, and Drawn runs frames before it looks, so that pending requests have been
 * settled. A disabled Image counts as nothing drawn.
 */
#include "Client/UI/Icons/IconBinding.h"
#include "Support/EngineTest.h"
#include "WebContent/TestContent.h"

using namespace Game;

namespace
{
struct IconBindings : Testing::EngineTest
{
    std::string Drawn() const
    {
        RunFrames(2);
        return Icon.IsEnabled() ? Icon.GetSprite()->Address() : "nothing";
    }

    Image& Icon = SceneObject::Create("Icon").AddComponent<Image>();
    const Content& GameData = Testing::ShippedContent();
    DisposableGroup Owner;
};

TEST_F(IconBindings, TheLatestRequestWinsAndDisposalCancels)
{
    Disposable first = IconBinding::Show(Icon, GameData.Money, "soft");
    IconBinding::Show(Icon, GameData.Money, "hard").AddTo(Owner);
    // The first request was already replaced, so its disposal must leave the second alone.
    first.Dispose();
    EXPECT_EQ(Drawn(), "icons/Gem");

    IconBinding::Show(Icon, "icons/Star").AddTo(Owner);
    IconBinding::Set(Icon, Catalogue::Get<Sprite>("icons/Pin"));
    EXPECT_EQ(Drawn(), "icons/Pin");

    IconBinding::ShowOf(Icon, "Money/Soft.asset", &IconPreset::Icon).AddTo(Owner);
    Owner.Clear();
    EXPECT_EQ(Drawn(), "nothing");
}

TEST_F(IconBindings, NoFrameIsDrawnWithoutThePicture)
{
    Loop::Subscribe(Phase::Frame, [this] { IconBinding::Show(Icon, "icons/Star").AddTo(Owner); }).AddTo(Owner);
    EXPECT_EQ(Drawn(), "icons/Star");
}

TEST_F(IconBindings, WhatHasNoIconClearsTheOldOne)
{
    WriteAsset("Blank.json", R"({"Type": "IconPreset"})");
    for (const std::string address : {"", "Blank", "Missing"})
    {
        // The coin is put back first, so that a leftover icon would be noticed.
        IconBinding::Show(Icon, GameData.Money, "soft").AddTo(Owner);
        EXPECT_EQ(Drawn(), "icons/Coin");
        (address.empty() ? IconBinding::Show(Icon, GameData.Money, "shells") : IconBinding::Show(Icon, address))
            .AddTo(Owner);
        EXPECT_EQ(Drawn(), "nothing") << address;
    }
    // Only the address without an asset is an error; an empty preset and an unknown code are
    // quiet.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Missing")));
}
}
