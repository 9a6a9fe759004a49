/*
 * Turns a folder of JSON texts into content files, and prints such files, or parts of a set, as
 * readable text. `main` passes the first word and the rest to `Run`, which picks the command by
 * its name and number of arguments. Commands that work on a whole set get it from `SetAt`, while a
 * dump reads one file and lets its name decide how to decode it. Failures travel as exceptions to
 * `main`, which prints them and ends with 1; words that fit no command bring up the usage and 2.
 */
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
  pack TEXTS [SET]  check the JSON files below the folder TEXTS and write the content files
  dump FILE         print a content file, a catalog or a hash
  bikes [SET]       list the bikes with their names and prices
  phrase KEY [SET]  print a phrase in every language
SET is a folder of content files; by default the one beside this program, which the game ships with.
)";

template <class... Arguments>
void Print(std::string_view format, const Arguments&... arguments)
{
    // `puts` ends the line itself, so the formats carry no line break.
    std::puts(Format(format, arguments...).c_str());
}

void DumpTable(const ContentFile& file, std::string_view bytes)
{
    const ContentTable table = ContentTable::Decode(file, bytes);
    for (size_t row = 0; row < table.size(); ++row)
    {
        const std::string record = Records::Write(*file.Type, table.RecordAt(row)).ToText();
        // A settings table has no row key worth printing, so its record goes under the key of the
        // file; other shapes print the key of each row.
        Print("{0}: {1}", file.Shape == TableShape::Settings ? std::string(file.Key) : table.KeyAt(row).ToText(),
              record);
    }
}

void DumpCatalog(std::string_view bytes)
{
    // Bytes that do not decode give an empty catalog, and so no lines.
    const WebContentCatalog catalog = WebContentCatalog::Decode(bytes).value_or(WebContentCatalog());
    for (const WebContentCatalog::Entry& entry : catalog.Entries)
        Print("{0} {1,8} {2}", entry.Md5, entry.Size, entry.Path);
}

void Dump(const std::string& path)
{
    const std::optional<std::string> bytes = Files::Read(path);
    if (!bytes)
        throw ContentError(path + " cannot be read");

    // The entry serves only to derive the key and file name from the path; its hash and size are
    // not filled in.
    const WebContentCatalog::Entry entry{path};
    // The schema is asked first, then the two fixed names, which are compared without regard to
    // case. The content of the file plays no part in the choice.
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
    // Gives one part for each translation, joined like `en "Ride", de "Fahren"`.
    for (const WebContent::PhrasesTranslations& translation : content.Phrases.At(phrase).TranslationsResolve)
        texts.push_back(Format("{0} \"{1}\"", translation.LanguagesCode, translation.Text));
    return Text::Join(texts, ", ");
}

void PrintPhrase(std::string_view phrase, const IWebContentStorage& set)
{
    Content content;
    content.Load(set);
    Print("{0}", InEveryLanguage(content, phrase));
}

void ListBikes(const IWebContentStorage& set)
{
    Content content;
    content.Load(set);
    for (const WebContent::Bikes& bike : content.Bikes)
    {
        Print("{0}: {1}", bike.Id, InEveryLanguage(content, bike.TitlePhrase));
        // A price whose currency is not found is left out; the bike itself is still listed.
        for (const WebContent::BikePrices& price : bike.BikePrices)
            if (const WebContent::Money* money = price.Money())
                Print("   {0:N0} {1}", price.MoneyAmount, money->Title);
    }
}

/// The set that is named by the argument at `place`, if there is one.
FolderWebContentStorage SetAt(std::span<const std::string> arguments, size_t place)
{
    // `place` counts from the first word after the command. `pack texts out` has 2 arguments, so
    // place 1 is `out`; `pack texts` has 1, so place 1 is past the end and the default set is
    // taken.
    return place < arguments.size() ? FolderWebContentStorage(arguments[place]) : EmbeddedWebContentStorage();
}

void Pack(const std::string& texts, const FolderWebContentStorage& set)
{
    ContentPacker packer;
    // The texts must be added before packing. An exception while they are read leaves the set
    // untouched, since `PackInto` is not reached.
    packer.AddFolder(texts);
    packer.PackInto(set);
}

/// False if the arguments are no command.
bool Run(std::string_view command, std::span<const std::string> arguments)
{
    const size_t count = arguments.size();
    // The count is checked along with the name, so `arguments[0]` is there whenever a command
    // reads it.
    if (command == "pack" && (count == 1 || count == 2))
        Pack(arguments[0], SetAt(arguments, 1));
    else if (command == "dump" && count == 1)
        Dump(arguments[0]);
    else if (command == "bikes" && count <= 1)
        ListBikes(SetAt(arguments, 0));
    else if (command == "phrase" && (count == 1 || count == 2))
        PrintPhrase(arguments[0], SetAt(arguments, 1));
    else
        return false;
    return true;
}
}

int main(int count, char** arguments)
{
    try
    {
        // Without a command word the range from `arguments + 2` would run backwards, so the count
        // is tested first. The temporary vector lives until `Run` returns, which is as long as the
        // span to it is used.
        if (count > 1 && Run(arguments[1], std::vector<std::string>(arguments + 2, arguments + count)))
            return 0;
        std::fputs(Usage, stderr);
        return 2;
    }
    catch (const std::exception& error)
    {
        // Bad content and unreadable files both end here, with 1 to tell them from the 2 for wrong
        // usage.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
