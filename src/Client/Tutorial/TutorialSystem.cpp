/*
 * Sets up the tutorial for a world and decides whether the player is led through the steps or has
 * them stored as done. Hints start first and run beside the chain, which plays the first
 * incomplete step again and again until none is left. The gate holds the present step's index, and
 * hints wait on it. Both ways end in FinishTutorial, which clears what the steps have bound and
 * opens the gate.
 */
#include "Client/Tutorial/TutorialSystem.h"

#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerBikeBuy.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerBikeCollect.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerBikeUpgrade.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerGarageBack.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerGarageExit.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerMissionBike.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerMissionDelivery.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerNitro.h"
#include "Client/Tutorial/Steps/TutorialHardHandlerSpeedCheck.h"
#include "Client/Tutorial/TutorialGuide.h"
#include "Client/Tutorial/TutorialSoftHandlers.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserTutorial.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
/// The second cheapest of those that are sold for soft money only; none if there are fewer than two.
std::optional<int> FindTargetBike(const Content& content)
{
    std::vector<const WebContent::Bikes*> forSale;
    const auto isSoft = [&content](const WebContent::BikePrices& price) {
        return price.MoneyCode == content.UiSettings->SoftMoneyCode;
    };
    // A bike without prices must be left out here: all_of is true for an empty list, and the sort
    // below reads the first price.
    for (const WebContent::Bikes& bike : content.Bikes)
        if (!bike.BikePrices.empty() && std::ranges::all_of(bike.BikePrices, isSoft))
            forSale.push_back(&bike);
    // Compares the first price of each bike. Amounts of 300, 100 and 200 become 100, 200, 300, and
    // the bike for 200 is chosen. Equal amounts keep the order of the game data, so the choice is
    // the same each time.
    std::ranges::stable_sort(forSale, {}, [](const auto* bike) { return bike->BikePrices[0].MoneyAmount; });
    return forSale.size() < 2 ? std::nullopt : std::optional(forSale[1]->Id);
}
}

TutorialSystem::TutorialSystem() = default;
TutorialSystem::~TutorialSystem() = default;

void TutorialSystem::Init()
{
    // Comes first, because the steps and the hints made later keep a reference to the guide.
    _guide.Make(InputParams());
    if (!InputParams().Places)
    {
        // The player may come from a world where it has begun.
        _guide->Gate().Finish();
        _guide->TryDropLockConnection();
        return;
    }
    AtDispose([this] {
        // The chain is cut before its steps are disposed, so none goes on binding things
        // afterwards. The guide goes last, as the steps work through it.
        _chain.Clear();
        for (const auto& step : _hardHandlers)
            step->Dispose();
        _guide->Dispose();
    });
    _guide->Gate().Begin();
    AddSteps();
    for (const auto& hint : _softHandlers)
        ActivateSoftTutorial(*hint).AddTo(Disposables());

    // An old user with steps left has them stored without playing. Anyone with none left also
    // takes the led way, where the loop ends at once and FinishTutorial follows.
    const bool isLed = !IsOldUser() || !NextStep();
    if (isLed)
        _chain = ActivateHardTutorial();
    else
        SkipTutorial().AddTo(Disposables());
}

void TutorialSystem::AddSteps()
{
    TutorialGuide& guide = *_guide;
    // The order of adding is the order of play, since NextStep takes the first that is incomplete.
    _hardHandlers.clear();
    const auto add = [this](auto step) { _hardHandlers.push_back(std::move(step)); };
    add(std::make_unique<TutorialHardHandlerGarageExit>(guide));
    add(std::make_unique<TutorialHardHandlerMissionDelivery>(guide));
    add(std::make_unique<TutorialHardHandlerNitro>(guide));
    add(std::make_unique<TutorialHardHandlerSpeedCheck>(guide));
    add(std::make_unique<TutorialHardHandlerBikeUpgrade>(guide));
    add(std::make_unique<TutorialHardHandlerGarageBack>(guide));
    add(std::make_unique<TutorialHardHandlerMissionBike>(guide));
    if (const std::optional<int> targetBikeId = FindTargetBike(*guide.Client().Content))
    {
        // Both steps get the same id, so the bike that is collected for is the one that is bought.
        // Without a target the chain ends one step earlier, at MissionBike.
        add(std::make_unique<TutorialHardHandlerBikeCollect>(guide, *targetBikeId));
        add(std::make_unique<TutorialHardHandlerBikeBuy>(guide, *targetBikeId));
    }
    else
        Log::Error("The tutorial needs two bikes that are sold for soft money only, and the game data has fewer");
    _softHandlers = MakeTutorialSoftHandlers(guide);
}

bool TutorialSystem::IsOldUser() const
{
    return _guide->Client().User->Tutorial().HardSteps().Contains(TutorialSteps::OldTutorial);
}

TutorialHardHandlerBase* TutorialSystem::NextStep() const
{
    // Searches from the front each time, so steps already stored are passed over, and one that is
    // still incomplete after its turn comes up again.
    const auto next = std::ranges::find_if(_hardHandlers, [](const auto& step) { return !step->IsCompleted(); });
    return next == _hardHandlers.end() ? nullptr : next->get();
}

Task<> TutorialSystem::ActivateSoftTutorial(TutorialSoftHandlerBase& hint)
{
    _isSoftTutorActive.SetValue(true);
    co_await hint.Handle();
    _isSoftTutorActive.SetValue(false);
}

/// However the steps end, also by an error, the player has the whole game.
Task<> TutorialSystem::ActivateHardTutorial()
{
    try
    {
        co_await PlaySteps();
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("The tutorial has stopped: {0}", error.what()));
    }
    // Stands after the try block, so that a normal end and a caught error both reach it.
    FinishTutorial();
}

Task<> TutorialSystem::PlaySteps()
{
    const bool isFresh = _guide->Client().User->Tutorial().HardSteps().Count() == 0;
    if (isFresh)
        _guide->SendTutorial("306_01_start");
    while (TutorialHardHandlerBase* step = NextStep())
    {
        // The gate must know the step before it is played, since what is allowed depends on its
        // index.
        _guide->Gate().SetStep(step->Index());
        co_await step->Handle();
        step->Dispose();
    }
}

Task<> TutorialSystem::SkipTutorial()
{
    _chain.Clear();
    for (const auto& step : _hardHandlers)
        step->Dispose();
    _guide->HideUIPointer();
    // Stored one after another. SetComplete ends whatever the server answers, so a refusal does
    // not keep the later steps from being reported.
    for (const auto& step : _hardHandlers)
        if (!step->IsCompleted())
            co_await step->SetComplete();
    FinishTutorial();
}

void TutorialSystem::FinishTutorial()
{
    // After an error the interrupted step still holds its bindings. For steps disposed before,
    // this clears an empty group.
    for (const auto& step : _hardHandlers)
        step->Dispose();
    _guide->HideUIPointer();
    if (!IsOldUser())
        _guide->SendTutorial("306_40_finish");
    _guide->Gate().Finish();
    _guide->TryDropLockConnection();
}
}
