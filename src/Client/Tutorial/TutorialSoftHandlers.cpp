/*
 * Supplies the moments and texts of the hints that run beside the steps. Each hint goes through
 * the same Handle: it stops if the user's data shows it complete, otherwise waits for its moment,
 * plays, and reports. The moments are coroutines built from shared waits, and the side tasks come
 * from one table that also tells which of them have been explained. The user's data is thus what
 * links one hint to another, as when the hint about giving up a mission depends on an earlier
 * explanation.
 */
#include "Client/Tutorial/TutorialSoftHandlers.h"

#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/Missions/Delivery/DeliveryRunner.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Missions/Follow/ClientFollowMissionSystem.h"
#include "Client/Missions/MissionsController.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/UI/Garage/ChangingBikeInGarageWindow.h"
#include "Client/UI/Hud/WorldUiProvider.h"
#include "Client/UI/Map/MiniMapUiProvider.h"
#include "Client/UI/MapWindow/MapWindow.h"
#include "Engine/Tasks/Waits.h"
#include "Shared/TutorialSteps.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "Shared/User/Parts/UserSpeedChecks.h"
#include "Shared/User/Parts/UserTutorial.h"
#include "Shared/User/User.h"
#include "WebContent/Records/MechanismRecords.h"

namespace Game
{
namespace
{
bool IsHintShown(const TutorialGuide& guide, const std::string& code)
{
    // An entry may exist without being complete, so both are asked. The first test also keeps At
    // from being called for a code that has no entry.
    const auto& shown = guide.Client().User->Tutorial().SoftSteps();
    return shown.Contains(code) && shown.At(code)->Complete().Value();
}

// Conditions

/// Once the tutorial has let the player go, and nothing is in the way.
Task<> CommonSoftConditions(TutorialGuide& guide)
{
    // The waits run one after another, and an earlier one is not asked again once it has ended.
    co_await FirstValue(guide.Gate().UnblockOnStep(TutorialIndex::BikeCollect));
    co_await guide.WaitForPlayerReady();
    co_await guide.WaitForAllWindowClosed();
}

Task<> FirstCollectable(TutorialGuide& guide)
{
    // Unlike most of the moments here, this one waits neither for the gate nor for a clear scene.
    co_await FirstValue(guide.Client().User->Collectables().Collected());
}

Task<> NextSpeedCheck(TutorialGuide& guide)
{
    co_await CommonSoftConditions(guide);
    co_await NextValue(guide.Client().User->SpeedChecks().Updated());
}

Task<> FirstPursuit(TutorialGuide& guide)
{
    // Both must hold in the same check. A pursuit that ends before the gate allows the hint does
    // not count, while one still running when the gate opens does.
    const Task<> start = WaitUntil([&guide] {
        return guide.Gate().IsAllowedOnStep(TutorialIndex::BikeCollect) && guide.World().Pursuits->IsMissionActive();
    });
    co_await start;
}

/// Empty for a mission without a side task.
std::string CurrentMechanism(const TutorialGuide& guide)
{
    const std::shared_ptr<DeliveryRun>& run = guide.World().Runner->CurrentRun().Value();
    // There may be no run at all, or a run without a mechanism, so both are tested before the type
    // is read.
    return run && run->MechanismModel() ? std::string(run->MechanismModel()->MechanismContent().Type) : "";
}

Task<> MissionWith(TutorialGuide& guide, std::function<bool(const std::string& mechanism)> isMeant)
{
    co_await CommonSoftConditions(guide);
    // The filter reads the mechanism when a start is reported, not when the wait begins. It holds
    // its own copy of isMeant, but only a reference to the guide, which must outlive the wait.
    const auto start =
        guide.World().Missions->MissionStarted().Filter([&guide, isMeant] { return isMeant(CurrentMechanism(guide)); });
    co_await NextValue(start);
}

/// A sentence, and the buttons whose keys it names.
struct HintText
{
    std::string Phrase;
    std::vector<std::string_view> Keys;
};

/// The hints that explain a side task, and its type in the game data.
struct MechanismHint
{
    const char* Code;
    std::string_view Mechanism;
    HintText Text;
};

const std::vector<MechanismHint>& MechanismHints()
{
    // Built at the first call and then shared. The views point to string literals, so copies of
    // them, such as those kept by the conditions below, stay valid.
    static const std::vector<MechanismHint> hints = {
        {TutorialHints::Collector, "COLLECTOR", {"tutorial_text_quest_collector"}},
        {TutorialHints::Heating, "HEATING", {"tutorial_text_quest_hotfood"}},
        {TutorialHints::FastDriving, "FAST_DRIVING", {"tutorial_text_quest_speed", {"Up"}}},
        {TutorialHints::Flight, "FLIGHT", {"tutorial_text_quest_flight"}},
        {TutorialHints::StuntMaker,
         "STUNT_MAKER",
         {"tutorial_text_quest_stunt", {"StuntOne", "StuntTwo", "StuntThree"}}},
    };
    return hints;
}

bool IsMechanismExplained(const TutorialGuide& guide, std::string_view mechanism)
{
    // Finds the entry by mechanism, then asks for its code: "FLIGHT" leads to
    // TutorialHints::Flight, and the answer is true only once that hint is complete. A mechanism
    // that is not in the table counts as not explained.
    const auto hint = std::ranges::find(MechanismHints(), mechanism, &MechanismHint::Mechanism);
    return hint != MechanismHints().end() && IsHintShown(guide, hint->Code);
}

// Hints

/// A hint of one sentence.
class TutorialSoftHandler final : public TutorialSoftHandlerBase
{
public:
    TutorialSoftHandler(TutorialGuide& guide, std::string code, HintText text,
                        std::function<Task<>(TutorialGuide&)> condition)
        : TutorialSoftHandlerBase(guide, std::move(code)), _text(std::move(text)), _condition(std::move(condition))
    {
    }

private:
    // The condition gets the guide at the call, so the stored function need not hold it.
    Task<> GetStartConditions() override { return _condition(Guide()); }
    Task<> PlayTutorial() override { return Guide().ShowHintWindowAutoClose(_text.Phrase, _text.Keys); }

    HintText _text;
    std::function<Task<>(TutorialGuide&)> _condition;
};

/// Points at the mini-map, where a mission can be given up, until the player opens the map or the mission ends.
class TutorialCancelMissionSoftHandler final : public TutorialSoftHandlerBase
{
public:
    explicit TutorialCancelMissionSoftHandler(TutorialGuide& guide)
        : TutorialSoftHandlerBase(guide, TutorialHints::CancelMission)
    {
    }

private:
    Task<> GetStartConditions() override
    {
        // Only a mission whose side task has been explained before will do, so this hint does not
        // share its moment with the first explanation of that task.
        const auto isExplained = [&guide = Guide()](const std::string& mechanism) {
            return IsMechanismExplained(guide, mechanism);
        };
        return MissionWith(Guide(), isExplained);
    }

    Task<> PlayTutorial() override
    {
        TutorialGuide& guide = Guide();
        // Held but not awaited, so the pointer need not wait until the text has gone.
        const Task<> reading = guide.ShowHintWindowAutoClose("tutorial_text_mission_cancelbutton", {"Map"});
        co_await guide.WaitForAllWindowClosed();
        // Ties the pointer to this method: it goes when the method ends, whichever of the two
        // waits below was first.
        DisposableGroup shown;
        guide
            .ShowUIPointer({.Target = PlaceOf(guide.World().Hud->MiniMapUiProvider()->MinimapTutorialTarget()),
                            .Pointer = PointerTypes::Focus,
                            .ShowArrow = false})
            .AddTo(shown);
        const Task<> missionOver = WaitUntil([&guide] { return !guide.IsAnyMissionActive(); });
        // If the mission ends first, the hint still counts as shown, since Handle reports it after
        // either ending.
        co_await FirstOf(OpenPanelOfMap(), missionOver);
    }

    /// The mission is given up in the panel beside the map, and the map begins without it.
    Task<> OpenPanelOfMap()
    {
        const WindowLease<MapWindow> map = co_await Guide().WaitForWindowOpen<MapWindow>();
        // The map may be closed during this wait, so the lease is tested again before the panel is
        // shown.
        co_await FirstValue(map->LeftPanelHidden());
        if (map)
            map->PlayShowLeftPanelState();
    }
};
}

Task<> UpgradeSoftConditions(TutorialGuide& guide)
{
    co_await FirstValue(guide.World().Missions->CompletedMissionsAmount().Filter([](int count) { return count > 0; }));
    co_await guide.WaitForWindowOpen<ChangingBikeInGarageWindow>();
}

Task<> CustomisationSoftConditions(TutorialGuide& guide, const TutorialSoftHandlerBase* upgradeHint)
{
    // One more mission than the upgrade hint needs: a count of 1 keeps waiting, 2 goes on.
    co_await FirstValue(guide.World().Missions->CompletedMissionsAmount().Filter([](int count) { return count > 1; }));
    if (!upgradeHint || upgradeHint->IsCompleted())
        co_await guide.WaitForWindowOpen<ChangingBikeInGarageWindow>();
    else
    {
        // Completion is reported only after the upgrade hint has played, so the two do not
        // overlap. The pointer is read throughout this wait, so that hint must live at least as
        // long.
        const Task<> upgraded = WaitUntil([upgradeHint] { return upgradeHint->IsCompleted(); });
        co_await upgraded;
    }
}

bool TutorialSoftHandlerBase::IsCompleted() const
{
    return IsHintShown(_guide, _code);
}

Task<> TutorialSoftHandlerBase::Handle()
{
    if (IsCompleted())
        co_return;
    // The report comes last. A hint cut during either wait is not reported, and so it can come
    // again in a later game.
    co_await GetStartConditions();
    co_await PlayTutorial();
    _guide.Client().User->Tutorial().ReportSoftComplete(_code);
}

std::vector<std::unique_ptr<TutorialSoftHandlerBase>> MakeTutorialSoftHandlers(TutorialGuide& guide)
{
    std::vector<std::unique_ptr<TutorialSoftHandlerBase>> hints;
    const auto add = [&](const char* code, HintText text, std::function<Task<>(TutorialGuide&)> condition) {
        hints.push_back(std::make_unique<TutorialSoftHandler>(guide, code, std::move(text), std::move(condition)));
    };
    add(TutorialHints::Collectable, {"tutorial_text_map_collect"}, FirstCollectable);
    add(TutorialHints::SpeedCheck, {"tutorial_text_map_speedchek"}, NextSpeedCheck);
    add(TutorialHints::CarefulChase, {"tutorial_text_quest_carefulmod"}, FirstPursuit);
    // One handler for each table entry, so a new side task needs only a new entry there. The type
    // is captured by value, because the loop variable is gone when the condition runs.
    for (const MechanismHint& hint : MechanismHints())
        add(hint.Code, hint.Text, [mechanism = hint.Mechanism](TutorialGuide& guide) {
            return MissionWith(guide, [mechanism](const std::string& current) { return current == mechanism; });
        });
    hints.push_back(std::make_unique<TutorialCancelMissionSoftHandler>(guide));
    return hints;
}
}
