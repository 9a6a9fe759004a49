/*
 * Makes, draws or measures sounds, one job for each run, chosen by the first argument. The input
 * file is read whole before the job starts, and each job then works on its contents in memory. A
 * wrong command line prints the usage and returns 2; any later failure is an exception that main
 * prints after the input's path, returning 1.
 */
#include "Engine/Audio/SoundFiles.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Records.h"
#include "SoundStudio/Loudness.h"
#include "SoundStudio/Recipe.h"
#include "SoundStudio/Spectrum.h"

using namespace Engine;
using namespace Game;

namespace
{
constexpr const char* Usage = "Usage: soundtool make RECIPES FOLDER    writes a WAV file for each recipe of a file\n"
                              "       soundtool look WAV PNG           draws a sound's spectrogram\n"
                              "       soundtool measure WAV            prints how loud it is: LUFS as a whole and in\n"
                              "                                        its loudest 0.4 s, and its true peak in dBFS\n";

// Recipes are rendered and written one by one, so the files made before a failing recipe stay in
// the folder.
void MakeClips(const std::string& recipes, const std::string& folder)
{
    using Book = OrderedMap<std::string, SoundStudio::Recipe>;
    const Json book = Json::Parse(recipes, Json::Syntax::HandWritten);
    for (const auto& [name, recipe] : Records::FromJson<Book>(book, {.IsStrict = true}))
    {
        try
        {
            Files::Write(Format("{0}/{1}.wav", folder, name), SoundFiles::WriteWav(SoundStudio::Make(recipe)));
        }
        catch (const std::exception& error)
        {
            // Main puts the path in front of this, so a failure reads like "sounds.json: bell:
            // reason".
            throw std::runtime_error(Format("{0}: {1}", name, error.what()));
        }
    }
}

void PrintLoudness(const SoundData& sound)
{
    const SoundStudio::Loudness loudness = SoundStudio::MeasureLoudness(sound);
    std::printf("%.1f %.1f %.1f\n", loudness.Whole, loudness.Loudest, loudness.TruePeak);
}
}

int main(int count, char** arguments)
{
    // Without arguments, `arguments[1]` is null, from which no string view may be made.
    const std::string_view verb = count > 1 ? arguments[1] : "";
    // The counts are exact, so past this check `arguments[2]` exists for each verb, and
    // `arguments[3]` for the two that write.
    if (!(count == 3 && verb == "measure") && !(count == 4 && (verb == "make" || verb == "look")))
    {
        std::fputs(Usage, stderr);
        return 2;
    }
    try
    {
        const std::optional<std::string> input = Files::Read(arguments[2]);
        if (!input)
            throw std::runtime_error("expected a file that can be read");
        if (verb == "make")
            MakeClips(*input, arguments[3]);
        else if (verb == "measure")
            PrintLoudness(SoundFiles::ReadWav(*input));
        else
            Files::Write(arguments[3], SoundStudio::DrawSpectrogram(SoundFiles::ReadWav(*input)));
        return 0;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s: %s\n", arguments[2], error.what());
        return 1;
    }
}
