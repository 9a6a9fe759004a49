#pragma once

#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "WebContent/Authoring/ContentPacker.h"
#include "WebContent/Content.h"

namespace Testing
{
/// The files of assets/content with changes, for a journey that needs other figures: give its realm the `Folder`.
class EditedGameData
{
public:
    /// `edit` may change the text of each file, named as in assets/content.
    EditedGameData(std::string folder, const std::function<void(const std::string& file, std::string& text)>& edit)
        : Folder(std::move(folder))
    {
        Game::ContentPacker packer;
        for (const std::string& file : Engine::Files::List(Engine::Paths::Asset("content")))
        {
            std::string text = Engine::Files::Read(Engine::Paths::Asset("content/" + file)).value();
            edit(file, text);
            packer.AddText(file, text);
        }
        const Game::FolderWebContentStorage set(Folder);
        packer.PackInto(set);
        Content.Load(set);
    }

    std::string Folder;
    Game::Content Content;
};
}
