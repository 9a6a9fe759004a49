/*
 * Turns a written score into samples that loop. The parts become MIDI events sorted by tick, which
 * are written out as a file with one track. A separate synthesiser process plays that file into a
 * WAV file, and both pass through a temporary folder. The music is rendered with extra bars at the
 * end, whose sound is finally folded back over the beginning. Errors in the notes are thrown
 * before the synthesiser is started.
 */
#include "SoundStudio/Music.h"

#include "Engine/Audio/SoundFiles.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"

#include <filesystem>
#include <map>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Game::SoundStudio
{
namespace
{
constexpr const char* Synthesiser = "fluidsynth";
constexpr const char* SoundFont = "/usr/share/sounds/sf2/TimGM6mb.sf2";

constexpr int BeatsPerBar = 4;
constexpr int TicksPerBeat = 480;
constexpr int TicksPerBar = BeatsPerBar * TicksPerBeat;
/// For the last notes and their echo to die away.
constexpr int TailBars = 2;
// Channels count from 0 here; General MIDI keeps this one for percussion, which leaves 15 of the
// 16 for melodic parts.
constexpr int DrumChannel = 9;
constexpr int MostMelodicParts = 15;
/// Players strike no two notes alike.
constexpr int VelocitySpread = 6;

// Status bytes of the MIDI format.
constexpr int NoteOff = 0x80;
constexpr int NoteOn = 0x90;
constexpr int Control = 0xB0;
constexpr int ProgramChange = 0xC0;
constexpr int Meta = 0xFF;
constexpr int PanControl = 10;
constexpr int ReverbControl = 91;
constexpr int TempoMeta = 0x51;
constexpr int EndMeta = 0x2F;
constexpr int HighestValue = 127;

/// By their ticks; those of one tick stay in the order they were added.
using Events = std::multimap<int, std::vector<int>>;

int KeyOf(std::string_view note)
{
    // A letter's place in this string is its distance from C in semitones: E is 4 and F is 5.
    const size_t letter = note.empty() ? note.npos : std::string_view("C D EF G A B").find(note[0]);
    // 1 for a sharp, -1 for a flat and 0 for neither, in which case the octave follows the letter
    // directly.
    const int accidental = note.size() < 2 ? 0 : (note[1] == '#') - (note[1] == 'b');
    const std::optional<int> octave =
        letter == note.npos ? std::nullopt : Text::ParseInt(note.substr(accidental ? 2 : 1));
    if (!octave || *octave < 0 || *octave > 8)
        throw std::invalid_argument(Format("expected a note such as C4 or F#3, found \"{0}\"", note));
    // C4 is 5 * 12 + 0 = 60, and F#3 is 4 * 12 + 5 + 1 = 54.
    return (*octave + 1) * 12 + letter + accidental;
}

bool PlaysIn(const Part& part, int bar)
{
    // Bars count from 0 and a stretch leaves out its end: 4 to 8 covers bars 4, 5, 6 and 7. A part
    // without stretches plays throughout.
    return part.Bars.empty() ||
           std::ranges::any_of(part.Bars, [&](Vector2 stretch) { return bar >= stretch.X && bar < stretch.Y; });
}

void AddPart(Events& events, const Part& part, int channel, int bars)
{
    std::vector<std::string> steps = Text::Split(Text::Join(part.Notes, " "), ' ');
    // Bar lines only help the reader; they take up no step.
    std::erase_if(steps, [](const std::string& word) { return word.empty() || word == "|"; });
    const int stepCount = bars * part.StepsPerBar;
    // The notes repeat until the score ends, and must not break off midway. Four bars of 8 steps
    // are 32 steps: 16 words play twice, while 12 are refused.
    if (steps.empty() || stepCount % steps.size() != 0)
        throw std::invalid_argument(
            Format("expected notes that fit evenly into {0} steps, found {1} for instrument {2}", stepCount,
                   steps.size(), part.Instrument));

    constexpr int Reverb = 60;
    // Scores number instruments from 1 and MIDI from 0. The drums' 0 would become -1 without the
    // lower bound.
    events.insert({0, {ProgramChange | channel, std::max(part.Instrument - 1, 0)}});
    events.insert({0, {Control | channel, PanControl, Math::RoundToInt((part.Pan + 1) / 2 * HighestValue)}});
    events.insert({0, {Control | channel, ReverbControl, Reverb}});

    Random random(channel);
    std::vector<int> held;
    // Runs one step past the end, where the word counts as a rest, so that notes still held are
    // released.
    for (int step = 0; step <= stepCount; ++step)
    {
        // Multiplying before dividing keeps rounding from adding up when the steps do not divide a
        // bar's 1920 ticks.
        const int tick = step * TicksPerBar / part.StepsPerBar;
        // The steps go on counting while the part is silent, so it comes back in at the place its
        // pattern would have reached.
        const bool isHeard = step < stepCount && PlaysIn(part, step / part.StepsPerBar);
        const std::string word = isHeard ? steps[step % steps.size()] : ".";
        if (word == "-")
            continue;
        // Releases go in before the new notes of the same tick. In the other order, a repeated key
        // would be cut off as soon as it is struck.
        for (const int key : std::exchange(held, {}))
            events.insert({tick, {NoteOff | channel, key, 0}});
        if (word == ".")
            continue;
        for (const std::string& note : Text::Split(word, '+'))
        {
            // A velocity of 0 would mean a release in MIDI, so the softest note is 1.
            const int velocity =
                std::clamp(part.Velocity + random.Range(-VelocitySpread, VelocitySpread + 1), 1, HighestValue);
            events.insert({tick, {NoteOn | channel, held.emplace_back(KeyOf(note)), velocity}});
        }
    }
}

std::string BigEndian(uint32_t number, int size)
{
    std::string bytes;
    while (size-- > 0)
        bytes += static_cast<char>(number >> (8 * size));
    return bytes;
}

/// Seven bits a byte; the highest bit says that another follows.
std::string VariableLength(int number)
{
    // Built from the lowest seven bits upwards: 480 becomes 0x83 0x60. The number must not be
    // negative, or the shifting would never reach zero.
    std::string bytes(1, number & 0x7F);
    while (number >>= 7)
        bytes.insert(bytes.begin(), static_cast<char>(0x80 | (number & 0x7F)));
    return bytes;
}

std::string MidiFileOf(const Score& score)
{
    const int microseconds = Math::RoundToInt(60e6f / score.Tempo);
    // Microseconds per beat in three bytes, 500000 at a tempo of 120. The higher bits of each
    // number fall away when the track is put together from single bytes.
    Events events{{0, {Meta, TempoMeta, 3, microseconds >> 16, microseconds >> 8, microseconds}}};
    int melodicParts = 0;
    for (const Part& part : score.Parts)
    {
        // Steps over the drum channel: the ninth melodic part gets channel 8, the tenth channel
        // 10. All drum parts share one channel.
        const int melodicChannel = melodicParts < DrumChannel ? melodicParts : melodicParts + 1;
        AddPart(events, part, part.Instrument == 0 ? DrumChannel : melodicChannel, score.Bars);
        melodicParts += part.Instrument == 0 ? 0 : 1;
    }
    // A sixteenth melodic part would have got channel 16, which spills into the kind of event in
    // the status byte. Its events are dropped with this throw.
    if (melodicParts > MostMelodicParts)
        throw std::invalid_argument(
            Format("expected up to {0} instruments, found {1}", MostMelodicParts, melodicParts));
    events.insert({(score.Bars + TailBars) * TicksPerBar, {Meta, EndMeta, 0}});

    std::string track;
    int lastTick = 0;
    for (const auto& [tick, bytes] : events)
    {
        // The format stores the ticks since the previous event. The map is sorted, so the
        // difference is never negative.
        track += VariableLength(tick - std::exchange(lastTick, tick));
        track.append(bytes.begin(), bytes.end());
    }
    // Format 0, one track, and the ticks in a beat.
    const std::string oneTrack = BigEndian(0, 2) + BigEndian(1, 2) + BigEndian(TicksPerBeat, 2);
    return "MThd" + BigEndian(oneTrack.size(), 4) + oneTrack + "MTrk" + BigEndian(track.size(), 4) + track;
}

bool Run(std::vector<std::string> command)
{
    std::vector<char*> arguments;
    for (std::string& argument : command)
        arguments.push_back(argument.data());
    // The list must end with a null pointer. The other pointers lead into `command`, which lives
    // until the child has been waited for.
    arguments.push_back(nullptr);
    pid_t child = 0;
    int status = 0;
    // The status is zero only if the program ended by itself with exit code 0.
    return posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) == 0 &&
           waitpid(child, &status, 0) == child && status == 0;
}

SoundData Play(const std::string& midi, int sampleRate)
{
    std::string folder = std::filesystem::temp_directory_path() / "music-XXXXXX";
    // Replaces the Xs in place with a unique ending, so runs at the same time do not share files.
    if (!mkdtemp(folder.data()))
        throw std::runtime_error(Format("expected to be able to make the folder {0}", folder));
    Files::Write(folder + "/notes.mid", midi);
    // An empty settings file, or the user's own would change the music.
    const bool hasRun = Run({Synthesiser, "-niq", "-f", "/dev/null", "-g", "0.5", "-r", std::to_string(sampleRate),
                             "-O", "float", "-F", folder + "/music.wav", SoundFont, folder + "/notes.mid"});
    const std::optional<std::string> music = Files::Read(folder + "/music.wav");
    // The music is in memory by now, and the folder is removed before the check below can throw.
    Files::Remove(folder);
    if (!hasRun || !music)
        throw std::runtime_error(
            Format("expected {0} to play with {1}; ./setup installs both", Synthesiser, SoundFont));
    return SoundFiles::ReadWav(*music);
}
}

SoundData Perform(const Score& score, int sampleRate)
{
    // Written as a negation so that a tempo that is not a number is refused too.
    if (!(score.Tempo > 0) || score.Bars < 1)
        throw std::invalid_argument("expected a score with a tempo and at least one bar");
    SoundData music = Play(MidiFileOf(score), sampleRate);
    // Rounded to whole frames before multiplying by the channels. Eight bars at a tempo of 120
    // last 16 seconds, or 705600 frames at 44100 Hz.
    const size_t length = std::lround(score.Bars * BeatsPerBar * 60.0 / score.Tempo * sampleRate) * music.Channels;
    // The length is a multiple of the channels, so each sample lands on its own channel. A tail
    // longer than the loop wraps round more than once, as with a score of one bar.
    for (size_t index = length; index < music.Samples.size(); ++index)
        music.Samples[index % length] += music.Samples[index];
    music.Samples.resize(length);
    return music;
}
}
