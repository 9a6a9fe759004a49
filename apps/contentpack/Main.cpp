#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/Text.h"
#include "WebContent/Authoring/ContentPacker.h"
#include "WebContent/Content.h"
#include "WebContent/ContentError.h"
#include "WebContent/ContentSchema.h"
#include "WebContent/WebContentCatalog.h"

#include <cstdio>

using namespace Engine;
using namespace Game;

namespace
{
constexpr const char* Usage = R"(Usage: contentpack COMMAND
  pack TEXTS [SET]      check the JSON files below the folder TEXTS and write the content files
  dump FILE             print a content file, a catalog or a hash
  bikes [SET]           list the bikes with their names and prices
  phrase KEY [SET]      print a phrase in every language
  missing ASSETS [SET]  fail unless every Preset that is an address names an asset below the folder ASSETS
SET is a folder of content files; by default the one beside this program, which the game ships with.
)";

template <class... Arguments>
void Print(std::string_view format, const Arguments&... arguments)
{
    std::puts(Format(format, arguments...).c_str());
}

void DumpTable(const ContentFile& file, std::string_view bytes)
{
    const ContentTable table = ContentTable::Decode(file, bytes);
    for (size_t row = 0; row < table.size(); ++row)
    {
        const std::string record = Records::Write(*file.Type, table.RecordAt(row)).ToText();
        Print("{0}: {1}", file.Shape == TableShape::Settings ? std::string(file.Key) : table.KeyAt(row).ToText(),
              record);
    }
}

void DumpCatalog(std::string_view bytes)
{
    const WebContentCatalog catalog = WebContentCatalog::Decode(bytes).value_or(WebContentCatalog());
    for (const WebContentCatalog::Entry& entry : catalog.Entries)
        Print("{0} {1,8} {2}", entry.Md5, entry.Size, entry.Path);
}

void Dump(const std::string& path)
{
    const std::optional<std::string> bytes = Files::Read(path);
    if (!bytes)
        throw ContentError(path + " cannot be read");

    const WebContentCatalog::Entry entry{path};
    if (const ContentFile* file = ContentSchema::FindFile(entry.Key()))
        DumpTable(*file, *bytes);
    else if (Text::EqualsIgnoreCase(entry.FileName(), WebContentConsts::CatalogFile))
        DumpCatalog(*bytes);
    else if (Text::EqualsIgnoreCase(entry.FileName(), WebContentConsts::HashFile))
        Print("{0}", *bytes);
    else
        throw ContentError(path + " is not named like any content file");
}

std::string InEveryLanguage(const Content& content, std::string_view phrase)
{
    std::vector<std::string> texts;
    for (const WebContent::PhrasesTranslations& translation : content.Phrases.At(phrase).TranslationsResolve)
        texts.push_back(Format("{0} \"{1}\"", translation.LanguagesCode, translation.Text));
    return Text::Join(texts, ", ");
}

void ListBikes(const Content& content)
{
    for (const WebContent::Bikes& bike : content.Bikes)
    {
        Print("{0}: {1}", bike.Id, InEveryLanguage(content, bike.TitlePhrase));
        for (const WebContent::BikePrices& price : bike.BikePrices)
            if (const WebContent::Money* money = price.Money())
                Print("   {0:N0} {1}", price.MoneyAmount, money->Title);
    }
}

/// Some presets are colours or codes; those with a folder are addresses.
void RequireAssets(const Content& content, const std::string& assets)
{
    int missingCount = 0;
    for (const ContentFile& file : ContentSchema::Files())
    {
        const FieldDesc* preset = ContentSchema::FindField(*file.Type->Record, "Preset");
        const ContentTable& table = file.In(content);
        for (size_t row = 0; preset && row < table.size(); ++row)
        {
            const std::string address = ContentSchema::KeyIn(*preset->Type, preset->In(table.RecordAt(row))).ToText();
            const std::string path = assets + "/" + address;
            if (address.find('/') == address.npos || Files::Exists(path + ".json") || Files::Exists(path + ".png"))
                continue;
            Print("{0}: {1}", file.Key, address);
            ++missingCount;
        }
    }
    if (missingCount > 0)
        throw ContentError(Format("{0} presets name no asset", missingCount));
}

/// False if the arguments are no command.
bool Run(std::string_view command, std::span<const std::string> arguments)
{
    const size_t required = command == "bikes" ? 0 : 1;
    if (arguments.size() < required || arguments.size() > required + (command == "dump" ? 0 : 1))
        return false;
    const FolderWebContentStorage set(arguments.size() > required ? arguments.back()
                                                                  : WebContentConsts::EmbeddedContentFolderPath());

    if (command == "pack")
    {
        ContentPacker packer;
        packer.AddFolder(arguments[0]);
        packer.PackInto(set);
    }
    else if (command == "dump")
        Dump(arguments[0]);
    else if (command == "bikes" || command == "phrase" || command == "missing")
    {
        Content content;
        content.Load(set);
        if (command == "bikes")
            ListBikes(content);
        else if (command == "missing")
            RequireAssets(content, arguments[0]);
        else
            Print("{0}", InEveryLanguage(content, arguments[0]));
    }
    else
        return false;
    return true;
}
}

int main(int count, char** arguments)
{
    try
    {
        if (count > 1 && Run(arguments[1], std::vector<std::string>(arguments + 2, arguments + count)))
            return 0;
        std::fputs(Usage, stderr);
        return 2;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
