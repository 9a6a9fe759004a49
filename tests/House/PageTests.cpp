/*
 * Checks the Markdown pages against the rest of the tree: links must lead to files and headings
 * that exist, each page must be linked, and names in backticks must occur in the code, the assets
 * or the tools. `Find` pulls the matches of a pattern out of all pages, and both tests build on
 * it. One collects the headings before it follows the links, the other the known names before it
 * looks up those on the pages.
 */
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>
#include <regex>
#include <set>

using namespace Engine;

// README.md, CONTRIBUTING.md and docs/: what they name is there.

namespace
{
/// Names that a page makes up, or gives without their beginning.
constexpr std::string_view Inventions[] = {"camelcase",  "dealergoal", "mywindow", "pascalcase",
                                           "stuntzone1", "tracka1",    "trackb1",  "yourpoint"};

const std::string Root = Paths::Assets() + "/../";

struct Quote
{
    std::string Page;
    std::string Text;
};

std::vector<std::string> Pages()
{
    std::vector<std::string> pages = {"README.md", "CONTRIBUTING.md"};
    for (const std::string& file : Files::List(Root + "docs"))
        if (file.ends_with(".md"))
            pages.push_back("docs/" + file);
    return pages;
}

/// What the first group of the pattern matches, outside of code blocks.
std::vector<Quote> Find(const char* pattern)
{
    const std::regex regex(pattern);
    std::vector<Quote> quotes;
    for (const std::string& page : Pages())
    {
        // Starts anew for each page, so a block left open hides nothing on the next. Without it, a
        // "# comment" in a shell example would count as a heading.
        bool isInBlock = false;
        for (const std::string& line : Text::Split(*Files::Read(Root + page), '\n'))
        {
            isInBlock ^= line.starts_with("```");
            if (!isInBlock)
                for (std::sregex_iterator match(line.begin(), line.end(), regex), end; match != end; ++match)
                    quotes.push_back({page, match->str(1)});
        }
    }
    EXPECT_FALSE(quotes.empty());
    return quotes;
}

/// As a link names it: in lower case, with "-" for spaces and without other signs.
std::string AnchorOf(const std::string& heading)
{
    // "Read & write" keeps both spaces when the sign goes, and each becomes a "-": "read--write".
    const std::string words = std::regex_replace(heading, std::regex("[^A-Za-z0-9 -]"), "");
    return Text::ToLower(std::regex_replace(words, std::regex(" "), "-"));
}

TEST(Pages, LinkToWhatExists)
{
    std::set<std::string> places;
    for (const Quote& heading : Find("^#+ (.*)"))
        places.insert(heading.Page + "#" + AnchorOf(heading.Text));

    // Readers start at the README, so it needs no link.
    std::set<std::string> linked = {"README.md"};
    for (const auto& [page, link] : Find(R"(\]\(([^)]+)\))"))
    {
        const size_t anchor = std::min(link.find('#'), link.size());
        // On a page in docs, "../README.md#setup" has its anchor at 12 and gives "README.md", the
        // form that `Pages` and `places` use. A link that is only an anchor means the page itself.
        const std::string file =
            anchor == 0
                ? page
                : (std::filesystem::path(page).parent_path() / link.substr(0, anchor)).lexically_normal().string();
        EXPECT_TRUE(std::filesystem::exists(Root + file)) << page << " links to " << link;
        EXPECT_TRUE(anchor == link.size() || places.contains(file + link.substr(anchor)))
            << page << " links to " << link;
        linked.insert(file);
    }
    for (const std::string& page : Pages())
        EXPECT_TRUE(linked.contains(page)) << "nothing links to " << page;
}

/// Those with a capital inside. In lower case and without a "_" before it, a field has the same name in code and
/// assets.
std::set<std::string> NamesIn(std::string_view text)
{
    const auto isOfAName = [](char c) { return c == '_' || std::isalnum(static_cast<unsigned char>(c)); };
    const auto isCapitalInside = [](char before, char c) { return std::islower(before) && std::isupper(c); };
    std::set<std::string> names;
    for (auto end = text.begin(); end != text.end();)
    {
        const auto start = std::find_if(end, text.end(), isOfAName);
        end = std::find_if_not(start, text.end(), isOfAName);
        const std::string_view name(start, end);
        // "_isDone" is kept as "isdone"; "Task", "README" and "snake_case" are dropped, as none
        // has a capital right behind a small letter.
        if (std::ranges::adjacent_find(name, isCapitalInside) != name.end())
            names.insert(Text::ToLower(name.substr(name.find_first_not_of('_'))));
    }
    return names;
}

TEST(Pages, NameWhatExists)
{
    // The inventions must be in lower case, since `NamesIn` gives all names that way.
    std::set<std::string> known(std::begin(Inventions), std::end(Inventions));
    for (const char* folder : {"src/", "assets/", "tests/", "tools/"})
        for (const std::string& file : Files::List(Root + folder))
        {
            // The path counts too, since a page may name a file that no text mentions.
            known.merge(NamesIn(file));
            known.merge(NamesIn(*Files::Read(Root + folder + file)));
        }
    for (const auto& [page, code] : Find("`([^`]+)`"))
        for (const std::string& name : NamesIn(code))
            EXPECT_TRUE(known.contains(name)) << page << " names " << name << " in " << code;
}
}
