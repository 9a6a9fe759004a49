#pragma once

#include "WebContent/Authoring/ContentPacker.h"
#include "WebContent/Content.h"
#include "WebContent/ContentSchema.h"

namespace Testing
{
/// The game data of assets/content, as the build packed it.
inline const Game::Content& ShippedContent()
{
    static const std::unique_ptr<Game::Content> content = Game::Content::LoadShipped();
    return *content;
}

/// The shipped files, but with every table replaced to which `json` gives a record. Nothing checks that they fit.
inline Game::MemoryWebContentStorage ContentFilesWith(std::string_view json)
{
    Game::ContentPacker packer;
    packer.AddText("test", json);
    const Game::EmbeddedWebContentStorage shipped;
    Game::MemoryWebContentStorage files;
    for (const Game::ContentFile& file : Game::ContentSchema::Files())
        files.Write(file.FileName(),
                    packer.Has(file) ? packer.PackFile(file) : shipped.LoadBytes(file.FileName()).value());
    return files;
}

/// `ContentWith(R"({"money": [{"Code": "soft", "CanBeNegative": true}]})")`, written like assets/content.
inline std::unique_ptr<Game::Content> ContentWith(std::string_view json)
{
    auto content = std::make_unique<Game::Content>();
    content->Load(ContentFilesWith(json));
    return content;
}
}
