#include "Engine/Audio/SoundFiles.h"

#include "Engine/Base/Format.h"
#include "Engine/Scene/OpenFileFormat.h"

#include <bit>
#include <cmath>

#define STB_VORBIS_HEADER_ONLY
#include <stb_vorbis.h>

namespace Engine
{
namespace
{
/// Half a gigabyte in memory; a small Ogg file can unpack to any size.
constexpr size_t MostSamples = 128 << 20;
constexpr float ShortRange = 1 << 15;

uint32_t LittleEndian(std::string_view bytes, size_t offset, size_t size)
{
    if (offset + size > bytes.size())
        throw std::invalid_argument("expected a whole WAV file, found one that is cut off");
    uint32_t number = 0;
    for (size_t index = 0; index < size; ++index)
        number |= uint32_t{static_cast<uint8_t>(bytes[offset + index])} << (8 * index);
    return number;
}

/// A file in memory or on the disk.
struct Source
{
    size_t Size;
    /// Returns fewer bytes where the file ends.
    std::function<std::string(size_t from, size_t count)> Read;
};

struct Chunk
{
    size_t Begin;
    size_t Size;
};

Chunk FindChunk(const Source& file, std::string_view name)
{
    constexpr size_t FileHeader = 12;
    constexpr size_t ChunkHeader = 8;
    const std::string start = file.Read(0, FileHeader);
    if (start.size() < FileHeader || !start.starts_with("RIFF") || !start.ends_with("WAVE"))
        throw std::invalid_argument("expected a WAV file, found other bytes");

    for (size_t at = FileHeader;;)
    {
        const std::string header = file.Read(at, ChunkHeader);
        const size_t size = LittleEndian(header, 4, 4);
        if (size > file.Size - at - ChunkHeader)
            throw std::invalid_argument("expected a whole WAV file, found a chunk that is longer than it");
        if (header.starts_with(name))
            return {at + ChunkHeader, size};
        at += ChunkHeader + size + size % 2;
    }
}

struct WavFile
{
    bool IsInteger;
    uint32_t Bits;
    int Channels;
    int SampleRate;
    Chunk Samples;
};

WavFile OpenWav(const Source& file)
{
    enum Encoding : uint32_t
    {
        Integer = 1,
        Float = 3,
        Extensible = 0xFFFE
    };

    const auto [begin, size] = FindChunk(file, "fmt ");
    const std::string format = file.Read(begin, size);
    const uint32_t encoding = LittleEndian(format, LittleEndian(format, 0, 2) == Extensible ? 24 : 0, 2);
    const uint32_t bits = LittleEndian(format, 14, 2);
    const bool isInteger = encoding == Integer && bits >= 8 && bits <= 32 && bits % 8 == 0;
    if (!isInteger && !(encoding == Float && bits == 32))
        throw std::invalid_argument(
            Format("expected uncompressed samples of 8 to 32 bits, found encoding {0} with {1} bits", encoding, bits));
    return {isInteger, bits, static_cast<int>(LittleEndian(format, 2, 2)), static_cast<int>(LittleEndian(format, 4, 4)),
            FindChunk(file, "data")};
}

/// The usual 16 bits are taken as they are, and those of a long clip are left where they are: a piece of music has
/// millions.
ClipData ReadWavClip(const std::shared_ptr<const OpenFile>& file)
{
    const auto read = [&](size_t from, size_t count) {
        std::string bytes(count, 0);
        bytes.resize(file->Read(from, std::as_writable_bytes(std::span(bytes))));
        return bytes;
    };
    const WavFile wav = OpenWav({file->Size(), read});
    if (!wav.IsInteger || wav.Bits != 16)
        return ClipData(SoundFiles::ReadWav(read(0, file->Size())));
    ClipData clip(SoundData{.Channels = wav.Channels, .SampleRate = wav.SampleRate});
    const size_t count = wav.Samples.Size / sizeof(int16_t) / wav.Channels * wav.Channels;
    if (count > ClipData::PieceLength)
    {
        clip.File = file;
        clip.FileStart = wav.Samples.Begin;
        clip.FileSamples = count;
        return clip;
    }
    clip.Samples.resize(count);
    file->Read(wav.Samples.Begin, std::as_writable_bytes(std::span(clip.Samples)));
    return clip;
}

SoundData ReadOgg(std::string_view file)
{
    int error = 0;
    const std::unique_ptr<stb_vorbis, void (*)(stb_vorbis*)> decoder(
        stb_vorbis_open_memory(reinterpret_cast<const unsigned char*>(file.data()), static_cast<int>(file.size()),
                               &error, nullptr),
        stb_vorbis_close);
    if (!decoder)
        throw std::invalid_argument("expected an Ogg Vorbis file, found other bytes");

    const stb_vorbis_info info = stb_vorbis_get_info(decoder.get());
    SoundData data{.Channels = info.channels, .SampleRate = static_cast<int>(info.sample_rate)};
    std::array<float, 4096> block;
    while (const int frames =
               stb_vorbis_get_samples_float_interleaved(decoder.get(), data.Channels, block.data(), block.size()))
    {
        if (data.Samples.size() > MostSamples)
            throw std::invalid_argument(Format("expected at most {0} samples, found more", MostSamples));
        data.Samples.insert(data.Samples.end(), block.begin(), block.begin() + frames * data.Channels);
    }
    return data;
}

void AppendLittleEndian(std::string& bytes, uint32_t number, size_t size)
{
    for (size_t index = 0; index < size; ++index)
        bytes += static_cast<char>(number >> (8 * index));
}

Catalogue::FileFormat::Maker MakeLater(ClipData clip)
{
    return [clip = std::move(clip)]() mutable { return std::make_unique<AudioClip>(std::move(clip)); };
}

// A worker reads and decodes what is loaded in the background.
const Catalogue::OpenFileFormat wav(".wav", [](const auto& file) { return MakeLater(ReadWavClip(file)); });
const Catalogue::FileFormat ogg(".ogg", [](std::string bytes) { return MakeLater(ClipData(ReadOgg(bytes))); });
}

SoundData SoundFiles::ReadWav(std::string_view file)
{
    const auto read = [&](size_t from, size_t count) {
        return std::string(file.substr(std::min(from, file.size()), count));
    };
    const WavFile wav = OpenWav({file.size(), read});
    const std::string_view samples = file.substr(wav.Samples.Begin, wav.Samples.Size);
    SoundData data{.Channels = wav.Channels, .SampleRate = wav.SampleRate};
    const size_t size = wav.Bits / 8;
    data.Samples.reserve(samples.size() / size);
    for (size_t at = 0; at + size <= samples.size(); at += size)
    {
        constexpr uint32_t SignBit = 1u << 31;
        const uint32_t word = LittleEndian(samples, at, size) << (32 - wav.Bits);
        const auto whole = static_cast<int32_t>(wav.Bits == 8 ? word ^ SignBit : word); // only bytes are unsigned
        const float sample = wav.IsInteger ? static_cast<float>(whole) / SignBit : std::bit_cast<float>(word);
        data.Samples.push_back(std::isfinite(sample) ? sample : 0);
    }
    return data;
}

std::string SoundFiles::WriteWav(const SoundData& data)
{
    constexpr uint32_t SampleSize = sizeof(int16_t);
    constexpr uint32_t FormatSize = 16;
    constexpr uint32_t HeaderRest = 36;
    constexpr uint32_t IntegerEncoding = 1;
    const uint32_t dataSize = data.Samples.size() * SampleSize;

    std::string file = "RIFF";
    AppendLittleEndian(file, HeaderRest + dataSize, 4);
    file += "WAVEfmt ";
    AppendLittleEndian(file, FormatSize, 4);
    AppendLittleEndian(file, IntegerEncoding, 2);
    AppendLittleEndian(file, data.Channels, 2);
    AppendLittleEndian(file, data.SampleRate, 4);
    AppendLittleEndian(file, data.SampleRate * data.Channels * SampleSize, 4);
    AppendLittleEndian(file, data.Channels * SampleSize, 2);
    AppendLittleEndian(file, 8 * SampleSize, 2);
    file += "data";
    AppendLittleEndian(file, dataSize, 4);
    for (const float sample : data.Samples)
        AppendLittleEndian(file, std::lround(std::clamp(sample, -1.0f, 1.0f) * (ShortRange - 1)), SampleSize);
    return file;
}
}
