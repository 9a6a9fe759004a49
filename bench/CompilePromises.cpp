/*
 * Measures how much longer the system's compiler needs for a component class than for a plain
 * class with the same members. Each template text is stamped out 200 times into one source file,
 * which a child process compiles a few times, and the processor time of ended children before and
 * after gives the cost. The two results are subtracted and divided by the number of classes, so
 * that what both texts share drops out.
 */
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Promise.h"

#include <cmath>
#include <sys/resource.h>

namespace
{
using namespace Engine;

constexpr int ClassCount = 200;
constexpr int Rounds = 3;

// The class's index goes in for {0}, so that 200 copies fit in one file without a clash of names.
// Doubled braces come out as single ones.
constexpr std::string_view PlainClass = R"(
    struct Params{0} {{ int Id = 0; std::string Title; }};
    class Mark{0}
    {{
    public:
        virtual ~Mark{0}() = default;
        void Init(Params{0} params) {{ _params = std::move(params); Init(); }}
    protected:
        virtual void Init() {{ _size = _params.Id; }}
    private:
        Params{0} _params;
        int _size = 0;
    }};
    void Use(Mark{0}*& mark) {{ mark = new Mark{0}; mark->Init({{}}); }})";

constexpr std::string_view GameComponent = R"(
    struct Params{0} {{ int Id = 0; std::string Title; }};
    class Mark{0} : public InitializableComponent<Params{0}>
    {{
        GAME_COMPONENT(Mark{0}, Params{0})
    protected:
        void Init() override {{ _size = InputParams().Id; }}
    private:
        int _size = 0;
    }};
    DESCRIBE_TYPE(Mark{0}, Component, FIELD(_size));
    void Use(Mark{0}*& mark) {{ mark = new Mark{0}; mark->Init({{}}); }})";

double ProcessorSecondsOfChildren()
{
    // This counts only children that have ended and been waited for. std::system waits, so its
    // compiler is in the sum by the next call.
    rusage usage{};
    getrusage(RUSAGE_CHILDREN, &usage);
    return usage.ru_utime.tv_sec + usage.ru_stime.tv_sec + (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) * 1e-6;
}

/// The least of a few rounds, as a development build compiles; not a number if the text does not compile.
double SecondsToCompile(std::string_view oneClass)
{
    // The plain text gets the include too, though it needs none of it. Otherwise the header's own
    // cost would count as the component's.
    std::string text = "#include \"Runtime/InitializableComponent.h\"\nusing namespace Game;\n";
    for (int i = 0; i < ClassCount; ++i)
        text += Format(oneClass, i);
    const std::string file = Paths::Program() + "/measured-classes.cpp";
    Files::Write(file, text);

    const std::string command =
        Format("c++ -std=c++20 -O0 -g1 -w -c -o /dev/null -I '{0}/../src' '{1}'", Paths::Assets(), file);
    double least = INFINITY;
    for (int round = 0; round < Rounds && !std::isnan(least); ++round)
    {
        const double before = ProcessorSecondsOfChildren();
        least = std::system(command.c_str()) == 0 ? std::min(least, ProcessorSecondsOfChildren() - before) : NAN;
    }
    Files::Remove(file);
    return least;
}

double ExtraMillisecondsPerClass()
{
    // If either text fails to compile, its NAN carries through. With 3 s against 2 s, a class
    // costs 1000 * 1 / 200 = 5 ms more.
    return 1000 * (SecondsToCompile(GameComponent) - SecondsToCompile(PlainClass)) / ClassCount;
}

const auto compiling = Bench::Promise::Amount("Runtime: compiling a component class, beyond a plain class",
                                              ExtraMillisecondsPerClass, 15, "ms");
}
