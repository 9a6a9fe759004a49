#pragma once

#include "Engine/Audio/ClipStream.h"
#include "Engine/Base/Vector3.h"

#include <memory>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Engine
{
class AudioClip;

/// A source as the listener hears it. Distance and mixer are already in the gain.
struct VoiceSettings
{
    float Gain;
    float Pitch;
    /// In the listener's space.
    Vector3 Direction;
    /// Otherwise a stereo clip keeps its two sides.
    bool IsDirected;
    bool Echoes;
    bool Loop;
};

/// One clip that is being mixed; it belongs to the device.
class Voice : public Object
{
public:
    /// The numbers are those of the sound library. From the first gain it fades to that of the settings.
    Voice(unsigned source, unsigned reverbSlot, float gain);
    ~Voice() override;

    /// `buffer` holds the whole clip.
    void Play(unsigned buffer, float fromSeconds, const VoiceSettings& settings);
    void PlayInPieces(const AudioClip& clip, float fromSeconds, const VoiceSettings& settings);
    /// Call it in every frame.
    void Advance();

    void Apply(const VoiceSettings& settings);
    bool HasEnded() const;
    float PlayedSeconds() const;
    /// Fades out, since cutting a wave off clicks. The device removes it afterwards.
    void Release();
    bool HasFadedOut() const;

private:
    void SetGain(float gain);

    unsigned _source;
    unsigned _reverbSlot;
    float _gain = 0;
    float _targetGain = 0;
    std::optional<ClipStream> _stream;
    bool _isReleased = false;
    /// In real seconds; infinite while it may be heard.
    double _silentSince = Math::Infinity;
};

/// The open output: only it and its voices talk to the sound library. Game code uses `AudioOutput`.
class SoundDevice
{
public:
    static constexpr int MostVoices = 32;

    /// Closes the one before. With a sample rate it mixes into memory. Otherwise, when the output is lost, it is closed
    /// and the next one opened as soon as there is one; all sounds go on meanwhile, silently.
    static bool Open(std::optional<int> offlineRate);
    /// Null while all is silent.
    static SoundDevice* Current();
    ~SoundDevice();

    /// Its voices have stopped then, though they have not ended.
    bool IsLost() const;

    /// None if the library has no room for another.
    Ref<Voice> Start(const AudioClip& clip, float fromSeconds, const VoiceSettings& settings);
    std::vector<float> TakeMix() { return std::exchange(_mix, {}); }

private:
    struct Library;

    SoundDevice(std::unique_ptr<Library> library, std::optional<int> offlineRate);
    static Task<> Search();
    static void Use(std::unique_ptr<Library> library, std::optional<int> offlineRate);

    unsigned BufferOf(const AudioClip& clip);
    void EndFrame();
    void UpdateReverb();
    void DropUnusedBuffers();
    void MixOffline();

    std::unique_ptr<Library> _library;
    std::vector<std::unique_ptr<Voice>> _voices;
    /// The library's copies of short clips, which stay for the next time.
    std::unordered_map<Ref<const AudioClip>, unsigned> _buffers;
    unsigned _reverb = 0;
    unsigned _reverbSlot = 0;
    /// 0 until a zone is first entered.
    float _reverbDecay = 0;

    std::optional<int> _offlineRate;
    double _unmixedFrames = 0;
    std::vector<float> _mix;
};
}
