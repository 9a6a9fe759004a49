/*
 * Fills three dropdowns, for bikes, screen sizes and worlds, and acts on what the tester picks.
 * The present choice is shown with Notify::No before changes are subscribed to, so opening the
 * page does not itself buy, resize or load anything. The subscriptions last from enabling to
 * disabling. Picks arrive as an index into the options, so the order of the options matters.
 */
#include "Client/DebugWindow/DebugDropdowns.h"

#include "Client/ClientDependenciesAsset.h"
#include "Client/DebugWindow/LoadWorld.h"
#include "Client/DebugWindow/WorldDebugContext.h"
#include "Client/Scenes/ScenesLoader.h"
#include "Engine/Base/Format.h"
#include "Engine/Canvas/DropDown.h"
#include "Engine/Rendering/Presentation.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/Log.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(SelectBikeDebugDropdown, Component, FIELD(_selectBikeDropdown));
DESCRIBE_TYPE(SelectDisplayResolutionDebugDropdown, Component, FIELD(_dropdown));
DESCRIBE_TYPE(SelectWorldDropdown, Component, FIELD(_selectWorldDropdown));

namespace
{
const ClientServices& Client()
{
    return ClientDependenciesAsset::Instance();
}

Vector2Int ScreenSize()
{
    return {Screen::Width(), Screen::Height()};
}
}

// Bikes

void SelectBikeDebugDropdown::OnEnabled()
{
    std::vector<std::string> titles;
    int equipped = 0;
    if (const Content* content = Client().Content)
        for (const WebContent::Bikes& bike : content->Bikes)
        {
            // The number of titles so far is the index that this bike is about to get. Without a
            // user, or if no bike matches, the first entry stays chosen.
            if (Client().User && Client().User->Bikes().EquippedBikeId().Value() == bike.Id)
                equipped = static_cast<int>(titles.size());
            titles.emplace_back(bike.Title);
        }
    _selectBikeDropdown->SetOptions(std::move(titles));
    // Only a change of the choice does something.
    _selectBikeDropdown->SetValue(equipped, Notify::No);
    // The slot holds one task, so a new pick takes the place of one that still waits for its
    // purchase.
    _changes = _selectBikeDropdown->Changed().Subscribe(
        [this](int index) { _dropDownSubscription = Select(_selectBikeDropdown->Options().at(index)); });
}

void SelectBikeDebugDropdown::OnDisabled()
{
    _dropDownSubscription.Clear();
    _changes.Clear();
}

Task<> SelectBikeDebugDropdown::Select(std::string title)
{
    if (!Client().User) // while the client starts anew
        co_return;
    const auto& bikes = Client().Content->Bikes;
    const auto bike = std::ranges::find(bikes, title, &WebContent::Bikes::Title);
    if (bike == bikes.end())
    {
        Log::Error(Format("Bike with title [{0}] not found in Content", title));
        co_return;
    }
    UserBikes& owned = Client().User->Bikes();
    if (!owned.IsBikeAlreadyBought(bike->Id))
    {
        // The call stays in a named local so that it outlives the wait. Only then is the bike
        // equipped.
        const RpcCall gift = owned.BuyBike(bike->Id, {}, true);
        co_await gift;
    }
    if (owned.EquippedBikeId().Value() != bike->Id)
        owned.EquipBike(bike->Id);
}

// Resolutions

std::vector<Vector2Int> SelectDisplayResolutionDebugDropdown::ResolutionsFor(Vector2Int native)
{
    const float aspect = static_cast<float>(native.X) / static_cast<float>(native.Y);
    std::vector<Vector2Int> resolutions{native};
    // Each height follows from the native shape, cut to whole pixels: 2160x1080 has an aspect of
    // 2, so a width of 1280 gives 640. The native height must not be 0.
    for (const int width : {640, 1280, 1600, 1920, 2048, 2560})
        resolutions.push_back({width, static_cast<int>(static_cast<float>(width) / aspect)});
    return resolutions;
}

void SelectDisplayResolutionDebugDropdown::OnCreated()
{
    // Measured once, before a pick here can change the screen, so the first entry still leads back
    // to the native size.
    _resolutions = ResolutionsFor(ScreenSize());
    std::vector<std::string> texts;
    for (const Vector2Int resolution : _resolutions)
        texts.push_back(Format(texts.empty() ? "{0}x{1} - native" : "{0}x{1}", resolution.X, resolution.Y));
    _dropdown->SetOptions(std::move(texts));
}

void SelectDisplayResolutionDebugDropdown::OnEnabled()
{
    const std::string width = std::to_string(ScreenSize().X);
    const auto& texts = _dropdown->Options();
    // The native entry comes first and so wins over a listed width that is the same. If no text
    // holds the width, the dropdown keeps its value.
    const auto present =
        std::ranges::find_if(texts, [&](const std::string& text) { return text.find(width) != text.npos; });
    if (present != texts.end())
        _dropdown->SetValue(static_cast<int>(present - texts.begin()), Notify::No);
    _changes = _dropdown->Changed().Subscribe([this](int index) {
        const Vector2Int chosen = _resolutions.at(index);
        Presentation::FillScreen(chosen.X, chosen.Y);
    });
}

// Worlds

void SelectWorldDropdown::OnEnabled()
{
    constexpr std::string_view Scenes = "scenes/";
    constexpr std::string_view Worlds = "Worlds/";
    std::vector<std::string> addresses;
    // Of "scenes/Worlds/City" the entry keeps "Worlds/City", the form that is compared with the
    // name of the present scene.
    for (const std::string& address : Catalogue::Addresses())
        if (address.starts_with(Scenes) && address.substr(Scenes.size()).starts_with(Worlds))
            addresses.push_back(address.substr(Scenes.size()));
    const std::string present = Client().ScenesLoader ? Client().ScenesLoader->CurrentWorldSceneName() : "";
    const auto chosen = std::ranges::find(addresses, present);
    // Has to be worked out before the addresses are moved into the dropdown. An unknown or empty
    // present scene shows the first entry.
    const int index = chosen == addresses.end() ? 0 : static_cast<int>(chosen - addresses.begin());
    _selectWorldDropdown->SetOptions(std::move(addresses));
    _selectWorldDropdown->SetValue(index, Notify::No);
    _changes =
        _selectWorldDropdown->Changed().Subscribe([this](int chosenIndex) { OnDropdownValueChanged(chosenIndex); });
}

void SelectWorldDropdown::OnDropdownValueChanged(int index) const
{
    // The new world is loaded with the params of the present one.
    if (_world)
        LoadWorld(Client().ScenesLoader, _world->World.Params, _selectWorldDropdown->Options().at(index));
}
}
