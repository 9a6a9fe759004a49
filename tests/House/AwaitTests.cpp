#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"

#include <algorithm>
#include <cctype>
#include <gmock/gmock.h>
#include <regex>

using namespace Engine;

// GCC 12 destroys a capturing lambda or a braced record twice if it is written inside a `co_await` expression and owns
// memory, without a warning. See Task.h.

namespace
{
/// The source with a word for each text and nothing for each comment, so that all brackets are code. Lines stay.
std::string CodeOf(const std::string& source)
{
    static const std::regex hidden(R"re(//.*|R"\(((?!\)")[^])*\)"|"(\\.|[^"\\\n])*"|'(\\.|[^'\\\n])+')re");
    std::string code;
    auto rest = source.begin();
    for (std::sregex_iterator match(source.begin(), source.end(), hidden), none; match != none; ++match)
    {
        code.append(rest, (*match)[0].first);
        code += *(*match)[0].first == '/' ? "" : "text";
        code.append(std::count((*match)[0].first, (*match)[0].second, '\n'), '\n');
        rest = (*match)[0].second;
    }
    return code.append(rest, source.end());
}

bool IsOneOf(std::string_view signs, char sign)
{
    return signs.find(sign) != signs.npos;
}

/// The position behind the bracket that closes the one at `open`.
size_t BehindBrackets(const std::string& code, size_t open)
{
    int depth = 0;
    size_t at = open;
    do
        depth += IsOneOf("([{", code[at]) - IsOneOf(")]}", code[at]);
    while (++at < code.size() && depth > 0);
    return at;
}

/// Whether the expression that goes on at `at` holds a braced record or a lambda with captures.
bool IsTrap(const std::string& code, size_t at)
{
    for (int depth = 0; depth >= 0 && code[at] != ';'; ++at)
    {
        const char last = code[code.find_last_not_of(" \n", at - 1)];
        const bool isLambda = code[at] == '[' && !std::isalnum(last) && !IsOneOf("_)]", last);
        if (code[at] == '{' || (isLambda && code[at + 1] != ']'))
            return true;
        if (isLambda)
            at = BehindBrackets(code, code.find('{', at)) - 1;
        else
            depth += IsOneOf("([", code[at]) - IsOneOf(")]}", code[at]);
    }
    return false;
}

/// The lines with an await that GCC 12 may get wrong.
std::vector<long> TrapsIn(const std::string& source)
{
    constexpr std::string_view keyword = "co_await";
    const std::string code = CodeOf(source);
    std::vector<long> lines;
    for (size_t at = code.find(keyword); at != code.npos; at = code.find(keyword, at + 1))
        if (IsTrap(code, at + keyword.size()))
            lines.push_back(1 + std::count(code.begin(), code.begin() + static_cast<long>(at), '\n'));
    return lines;
}

TEST(Awaits, OwnNoLambdaOrRecordThatIsDestroyedTwice)
{
    EXPECT_THAT(TrapsIn("co_await Send({name});\n"
                        "co_await Until([this] { return _isDone; });\n"
                        "co_await Until([] { return Names[{1}]; });\n"
                        "if (co_await IsReady(_ids[index], \"{\")) { Go({name}); } // co_await Send({name})\n"
                        "co_await Send(Letter{name});\n"
                        "const Task<> call = Send({name}); co_await call;\n"),
                testing::ElementsAre(1, 2, 5));

    const std::string sources = Paths::Assets() + "/../src/";
    for (const std::string& file : Files::List(sources))
        if (file.ends_with(".cpp") || file.ends_with(".h"))
            for (const long line : TrapsIn(*Files::Read(sources + file)))
                ADD_FAILURE() << "src/" << file << ":" << line << ": start the task in a statement of its own";
}
}
