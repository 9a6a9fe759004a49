/*
 * Starts the game in child processes, with one shipped file at a time damaged, emptied or removed,
 * and accepts a start or a window that gives a reason. The test binary plays both parts: the
 * parent prepares copies of the installation and runs them, and the child, entered through `role`,
 * boots one game and prints a single line that says what became of it. The parent reads that line,
 * and an empty one counts as a crash. A copy is changed before its start and restored after its
 * outcome has been read, so faults never add up.
 */
#include "Client/GameTest.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Base/Text.h"
#include "Engine/Host/Host.h"
#include "Engine/Scene/Catalogue.h"
#include "Journeys/Fixture/Journey.h"
#include "Support/ChildProcess.h"

#include <filesystem>
#include <iostream>
#include <list>
#include <set>
#include <sys/inotify.h>
#include <unistd.h>

using namespace Game;
namespace fs = std::filesystem;
using Testing::GameTest;
using Testing::Journey;

namespace
{
constexpr std::string_view Started = "started";
constexpr std::string_view Told = "told: ";
/// What the window puts before a reason.
constexpr std::string_view Reason = "Details: ";

// A message without a reason isn't enough: "told: Sorry Details: no file" is good, "told: Sorry"
// is not.
bool IsGood(const std::string& outcome)
{
    return outcome == Started || (outcome.starts_with(Told) && outcome.find(Reason) != outcome.npos);
}

/// Runs the game until the player could ride or is told why not. Gives which.
std::string AwaitOutcome()
{
    constexpr int MostFrames = 90 * 60;
    // After loading, the game runs on for 60 frames, since an error window may still come up then,
    // and that outranks the start.
    constexpr int FramesInTheGarage = 60;
    std::string outcome = "neither started nor told why not";
    for (int frame = 0, framesLeft = MostFrames; frame < framesLeft; ++frame)
    {
        SimulatedClock::Current()->RunFrame();
        const AuthStatusWindow& window = GameTest::The<AuthStatusWindow>();
        // The parent reads a single line, so line breaks in the message become spaces.
        if (window.IsShown() && !window.Texts().Value().Message.empty())
            return Text::Replace(std::string(Told) + window.Texts().Value().Message, "\n", " ");
        // Without the first condition the end would move along with each loaded frame, and the
        // loop would never finish.
        if (outcome != Started && GameTest::The<LoadingScreen>().CurrentStep() == LoadingStep::Loaded)
        {
            outcome = Started;
            framesLeft = frame + FramesInTheGarage;
        }
    }
    return outcome;
}

/// Reads the reason at leisure, and tries again.
std::string AwaitOutcomeAfterReading()
{
    constexpr int FramesToRead = 10 * 60;
    int framesShown = 0;
    for (int frame = 0; frame < FramesToRead; ++frame)
    {
        SimulatedClock::Current()->RunFrame();
        framesShown += GameTest::The<AuthStatusWindow>().IsShown();
    }
    // The window has to be up in at least 540 of the 600 frames; one that flashes by can't be
    // read.
    if (framesShown < FramesToRead * 9 / 10)
        return "the reason went before it was read";
    GameTest::The<AuthStatusWindow>().Press();
    return AwaitOutcome();
}

/// Gives what became of the first start, or of the second if that went worse.
std::string Start(const std::string& userFolder)
{
    Paths::SetUserData(userFolder);
    // The clock is declared before the realm and so outlives it.
    SimulatedClock clock(SimulatedClock::UsualDate);
    LocalRealm::RealmOptions options = GameTest::RealmWithGameData();
    options.Rooms.World = "Village";
    std::optional<LocalRealm::Realm> realm;
    try
    {
        // As the game's `main` does.
        Catalogue::Get<BuildInfoSettings>(BuildInfoSettings::AssetPath);
        GameTest::BootInto(options.Rooms.World, [&] { return realm.emplace(options).AuthUrl(); });
    }
    catch (const std::exception& error)
    {
        // The host shows it in a box of the system's.
        return Format("{0}{1}{2}", Told, Reason, error.what());
    }
    std::string outcome = AwaitOutcome();
    // A second try makes sense only after a window with a reason. It may end in a start or in a
    // reason again, and either leaves the first outcome standing.
    if (IsGood(outcome) && outcome != Started)
        if (const std::string next = AwaitOutcomeAfterReading(); !IsGood(next))
            outcome = Format("at first {0}, then {1}", outcome, next);
    Host::EndGame();
    Loop::Reset();
    return outcome;
}

// Being a global, the role is registered before `main` runs. The child gets the user folder as its
// argument.
const Testing::ChildRole role("--start-once", [](const std::string& userFolder) {
    const Disposable log = LogSink::Redirect([](LogLevel, std::string_view) {});
    std::string outcome;
    try
    {
        outcome = Start(userFolder);
    }
    catch (const std::exception& error)
    {
        outcome = Format("ended: {0}", error.what());
    }
    // `endl` matters here: `_exit` flushes no streams, so a line that is still buffered would be
    // lost and the parent would report a crash.
    std::cout << outcome << std::endl;
    _exit(0);
});

/// The program and all files that are shipped with it once more, so that one of them can be changed.
class Installation
{
public:
    explicit Installation(std::string folder) : _folder(std::move(folder))
    {
        // Leftovers of an earlier run go first, because a hard link can't be made over an existing
        // file. Hard links also need the folder to be on the same file system as the originals.
        Files::Remove(_folder);
        const std::string program = fs::read_symlink("/proc/self/exe");
        Link(program, "bin/program");
        Link(Paths::Program() + "/BuildInfo.bytes", "bin/BuildInfo.bytes");
        LinkAll(Paths::Program() + "/EmbeddedWebContent", "bin/EmbeddedWebContent");
        LinkAll(Paths::Assets(), "assets");
        LinkAll(Paths::AssetFolders().back(), "generated");
    }
    ~Installation() { Files::Remove(_folder); }
    Installation(const Installation&) = delete;
    Installation& operator=(const Installation&) = delete;

    /// None leaves the file out.
    void Replace(const std::string& file, const std::optional<std::string>& bytes) const
    {
        // The file shares its content with the shipped original through the hard link. Removing
        // the link first keeps a write from reaching the original.
        Files::Remove(PathOf(file));
        if (bytes)
            Files::Write(PathOf(file), *bytes);
    }
    void Restore(const std::string& file) const
    {
        Files::Remove(PathOf(file));
        fs::create_hard_link(_originals.at(file), PathOf(file));
    }
    // Reads the original, so the result is the same whether or not the copy has been replaced.
    std::string BytesOf(const std::string& file) const { return Files::Read(_originals.at(file)).value(); }

    void BeginStart()
    {
        // With the user folder gone, nothing that an earlier start has kept can help or harm this
        // one.
        Files::Remove(PathOf("user"));
        std::vector<std::string> command = role.Command(PathOf("user"));
        // The role's command names a program of its own; the linked one takes its place so that
        // the child runs from this installation.
        command.front() = PathOf("bin/program");
        _process.emplace(std::move(command));
    }
    std::string EndStart()
    {
        // Waits for the child's line. A child that ends without one gives an empty string.
        const std::string outcome = _process.value().ReadLine();
        _process.reset();
        return outcome.empty() ? "crashed" : outcome;
    }

    /// Starts the game once, which must succeed.
    std::set<std::string> FilesThatAStartOpens()
    {
        // Non-blocking, so that `read` fails once the queue is empty and the loop below ends
        // instead of waiting.
        const int watch = inotify_init1(IN_NONBLOCK | IN_CLOEXEC);
        std::map<int, std::string> folders;
        for (const auto& [file, original] : _originals)
        {
            const std::string folder = fs::path(file).parent_path();
            // Folders are watched instead of single files, and the event then carries the file's
            // name. Adding a folder again gives the same descriptor, so the map keeps one entry
            // for it.
            folders[inotify_add_watch(watch, PathOf(folder).c_str(), IN_OPEN)] = folder;
        }
        BeginStart();
        EXPECT_EQ(EndStart(), Started);

        std::set<std::string> opened;
        alignas(inotify_event) char events[65536];
        for (ssize_t size = 0; (size = read(watch, events, sizeof events)) > 0;)
            for (const char* place = events; place < events + size;)
            {
                // Events vary in length: a header, then `len` bytes of name. Without a name the
                // event is about the folder itself.
                const auto& event = *reinterpret_cast<const inotify_event*>(place);
                if (event.len > 0 && folders.contains(event.wd))
                    opened.insert(folders[event.wd] + "/" + event.name);
                place += sizeof event + event.len;
            }
        close(watch);
        // Subfolders and files that weren't linked in can't be replaced or restored, so they are
        // dropped.
        std::erase_if(opened, [this](const std::string& file) { return !_originals.contains(file); });
        opened.erase("bin/program");
        return opened;
    }

private:
    std::string PathOf(const std::string& file) const { return _folder + "/" + file; }

    void Link(const std::string& original, const std::string& file)
    {
        _originals[file] = original;
        Files::MakeFolder(fs::path(PathOf(file)).parent_path());
        fs::create_hard_link(original, PathOf(file));
    }
    void LinkAll(const std::string& originals, const std::string& folder)
    {
        for (const std::string& file : Files::List(originals))
            Link(originals + "/" + file, folder + "/" + file);
    }

    std::string _folder;
    std::map<std::string, std::string> _originals;
    std::optional<Testing::ChildProcess> _process;
};

/// As a bad sector leaves it.
std::string Damaged(std::string bytes)
{
    // The middle third is overwritten and the length stays: of 9 bytes, those at 3, 4 and 5
    // change.
    for (size_t place = bytes.size() / 3; place < bytes.size() * 2 / 3; ++place)
        bytes[place] = 'x';
    return bytes;
}

TEST(DamagedFiles, SoakEachLeadsToAStartOrToAReason)
{
    constexpr size_t StartsAtOnce = 4;
    // A list, because an installation can be neither copied nor moved, which a growing vector
    // would require.
    std::list<Installation> installations;
    for (size_t number = 0; number < StartsAtOnce; ++number)
        installations.emplace_back(Format("{0}/{1}", Journey::PictureFolder(), number));
    const Installation& any = installations.front();

    struct Fault
    {
        std::string File;
        const char* Name;
        std::optional<std::string> Bytes;
    };
    std::vector<Fault> faults;
    for (const std::string& file : installations.front().FilesThatAStartOpens())
    {
        faults.push_back({file, "damaged", Damaged(any.BytesOf(file))});
        faults.push_back({file, "emptied", ""});
        faults.push_back({file, "removed", std::nullopt});
    }
    // Three faults a file, so more than 100 files must have been opened. This catches a watch that
    // has missed most of them.
    ASSERT_GT(faults.size(), 300u);

    const size_t step = Journey::SoakOr(1, 61);
    for (size_t first = 0; first < faults.size(); first += StartsAtOnce * step)
    {
        std::vector<std::pair<Installation*, const Fault*>> started;
        // The count of those started picks the next fault. With a step of 61 the first batch takes
        // 0, 61, 122 and 183, and the next begins at 244. Past the end the remaining installations
        // stay idle.
        for (Installation& installation : installations)
            if (const size_t index = first + started.size() * step; index < faults.size())
            {
                installation.Replace(faults[index].File, faults[index].Bytes);
                installation.BeginStart();
                started.emplace_back(&installation, &faults[index]);
            }
        for (const auto& [installation, fault] : started)
        {
            // The whole batch is already running by now, so waiting for them in turn costs about
            // as much as the slowest.
            const std::string outcome = installation->EndStart();
            EXPECT_TRUE(IsGood(outcome)) << fault->File << " " << fault->Name << ": " << outcome;
            installation->Restore(fault->File);
        }
    }
}
}
