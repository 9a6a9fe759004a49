/*
 * When the page starts, it fills two grids with labelled pictures. The first takes its addresses
 * from the catalogue, the second from the Preset field of nine tables of the game data. Both end
 * in AddTile, which copies one template tile into the grid and ties the picture's binding to the
 * page's Disposables().
 */
#include "Client/ClientComponent.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Scene/Instantiate.h"
#include "WebContent/Content.h"

#include <filesystem>
#include <set>

namespace Game
{
namespace
{
/// Fills the gallery's page "Icons" with the shared icons and with the pictures that the game data names.
class IconsPage final : public ClientComponent
{
    OBJECT_TYPE(IconsPage)

private:
    void OnStarted() override
    {
        // Only addresses directly in the folder match: "icons/Pin" does, "icons/map/Pin" does not.
        for (const std::string& address : Catalogue::Addresses())
            if (std::filesystem::path(address).parent_path() == "icons")
                AddTile(*_icons, address);

        const Content& content = *Client().Content;
        AddPresets(content.Money, content.BikeSlots, content.StuntCategories, content.Stunts, content.StyleRanks,
                   content.CustomFlags, content.CollectableTypes, content.EventTypes, content.DailyTasks);
    }

    void AddPresets(const auto&... tables)
    {
        // One set for all tables, so a preset that two tables name gets a single tile.
        std::set<std::string> shown;
        const auto add = [&](const auto& table) {
            for (const auto& record : table)
                if (shown.emplace(record.Preset).second)
                    AddTile(*_presets, std::string(record.Preset));
        };
        (add(tables), ...);
    }

    void AddTile(SceneObject& grid, const std::string& address)
    {
        SceneObject& tile = Instantiate(*_tile, {.Parent = &grid});
        // The label is the bare name: "icons/Pin" reads "Pin".
        tile.FindBelow<Label>()->SetPlainText(std::filesystem::path(address).stem().string());
        IconBinding::Show(*tile.FindBelow<Image>(), address).AddTo(Disposables());
    }

    Ref<SceneObject> _tile;
    Ref<SceneObject> _icons;
    Ref<SceneObject> _presets;
};
DESCRIBE_TYPE(IconsPage, Component, FIELD(_tile), FIELD(_icons), FIELD(_presets));
}
}
