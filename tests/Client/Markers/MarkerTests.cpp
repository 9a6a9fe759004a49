/*
 * Checks when the "new" badges light up, when they go out and how that is remembered. The handlers
 * for bikes and bike slots judge by the user's bikes and balance, the marker system asks them and
 * stores what was seen, and badge views show the result. A test changes the balance or drops a
 * marker, then reads a badge, a handler or the stored text.
 */
#include "Client/InterfaceTest.h"
#include "Client/Markers/BikeMarkerHandlers.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Badges/MarkerViews.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/Encoding.h"

using namespace Game;

namespace
{
constexpr std::string_view Key = LocalMarkerStorage::PreferenceKey;

class Markers : public Testing::InterfaceTest
{
protected:
    Markers()
    {
        Client.MarkerSystem = &System;
        Client.Tutorial = &Tutorial;
        Apply(R"("bikes":{"availableBikes":[{"id":1}]})");
        // The handlers must be known before the first parse, which hands them the stored marks.
        System.InjectMarkerHandler({Bikes, Slots});
        System.Parse();
    }

    template <class View>
    View& MakeBadge(typename View::Params params)
    {
        const std::string type = View::Desc.Name;
        // Writes a small template under the view's own type name, which puts that view on the
        // common badge. One helper can thus make a badge of any view type.
        WriteAsset(type + ".json", R"({"Template": "templates/ui/NewMark", "Components": [
            {"VisibleTween": "./Show", "NotVisibleTween": "./Hide", "Type": ")" +
                                       type + R"("}]})");
        View& badge = Make<View>(type);
        badge.Init(params).AddTo(Owner);
        return badge;
    }

    static bool IsLit(const Component& badge)
    {
        RunFrames(2);
        return badge.GetSceneObject().FindChild("Dot")->IsActive();
    }

    TutorialGate Tutorial;
    std::shared_ptr<BikesMarkerHandler> Bikes = std::make_shared<BikesMarkerHandler>(Me);
    std::shared_ptr<BikesSlotsMarkerHandler> Slots = std::make_shared<BikesSlotsMarkerHandler>(Me);
    MarkerSystem System{std::make_unique<LocalMarkerStorage>()};
};

TEST_F(Markers, LightAnUpgradeFromWhenItIsAffordableUntilItWasLookedAt)
{
    Tutorial.Begin();
    Tutorial.SetStep(1);
    const BikeSlotMarkerView& slot = MakeBadge<BikeSlotMarkerView>({1, "engine"});
    const GarageMainMarkerView& garage = MakeBadge<GarageMainMarkerView>({});
    // Dropped while the upgrade is too dear. This must not count as having seen it, or the badge
    // would stay dark once the balance suffices.
    slot.DropMarker();
    EXPECT_FALSE(IsLit(slot));

    SetBalance("soft", 100);
    EXPECT_TRUE(IsLit(slot));
    // During the tutorial the garage's badge stays dark, though the slot's is lit.
    EXPECT_FALSE(IsLit(garage));
    Tutorial.Finish();
    EXPECT_TRUE(IsLit(garage));

    slot.DropMarker();
    // A second drop must not store the level twice; the saved text below lists it once.
    slot.DropMarker();
    EXPECT_FALSE(IsLit(slot) || IsLit(garage));
    System.Dump();
    EXPECT_EQ(LocalMarkerStorage::DeserializeStorage(Preferences::GetString(Key))->At("Data"),
              R"({"markedBikes":[{"id":1,"markedSlots":[{"code":"engine","markedLevels":[1]}]}]})");
}

TEST_F(Markers, RememberABikeThatWasSeenAndForgetWhatCannotBeRead)
{
    SetBalance("soft", 600);
    EXPECT_FALSE(Bikes->HasNotification(1));
    // Text that is not Base64, an array in place of an object, a number in place of text, and
    // inner data that is cut short.
    for (const std::string& damaged :
         {std::string("?"), Encoding::ToBase64("[1]"), Encoding::ToBase64(R"({"Bikes":1})"),
          Encoding::ToBase64(R"({"Bikes":"{\"MarkedBikes\":[2,"})")})
    {
        // From the second round on this checks that the damaged text read last left no marks
        // behind. The check after the loop does so for the final one.
        EXPECT_TRUE(Bikes->HasNotification(2));
        Bikes->DropNotification(2);
        System.Dump();
        System.Parse();
        EXPECT_FALSE(Bikes->HasNotification(2));

        Preferences::SetString(Key, damaged);
        System.Parse();
    }
    EXPECT_TRUE(Bikes->HasNotification(2));
}

TEST_F(Markers, StoreAValueThatHasChangedBack)
{
    LocalMarkerStorage storage;
    storage.SetString("a", "loaded");
    storage.Save();
    storage.Load();
    // The second value equals the one loaded at the start. Comparing with that alone would skip
    // the save and leave "other" in the store.
    for (const char* value : {"other", "loaded"})
    {
        storage.SetString("a", value);
        storage.Save();
    }
    storage.Load();
    EXPECT_EQ(storage.GetString("a"), "loaded");
}
}
