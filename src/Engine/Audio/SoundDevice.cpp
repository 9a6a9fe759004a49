#include "Engine/Audio/SoundDevice.h"

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioListener.h"
#include "Engine/Audio/ReverbZone.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Transform.h"
#include "Engine/Tasks/Waits.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alext.h>
#include <utility>

namespace Engine
{
namespace
{
/// From full volume to silence, over some frames. The library fades each step as well, but some versions of it within a
/// millisecond, which ticks.
constexpr float FadeSeconds = 0.1f;
/// So that a long frame does not end the fade at one stroke.
constexpr float LongestStep = 1 / 30.0f;
/// Longer than a block of any device, which may still hold the last of the fade.
constexpr double SilentSeconds = 0.2;

/// Over its distance. A point straight to one side would be silent in the other ear; so it is 25 dB quieter there.
constexpr float SourceWidth = 0.6f;

constexpr float SecondsBetweenTries = 3;

constinit SoundDevice* current = nullptr;
/// Looks for another output while there is none.
DisposableSlot search;

void Close()
{
    search.Clear();
    delete std::exchange(current, nullptr);
}

/// Where there is no sound card they only fill the terminal with complaints. Sound servers are still tried.
void SkipDriversWithoutCard()
{
    if (!Files::Exists("/dev/snd"))
        setenv("ALSOFT_DRIVERS", "-alsa,-sndio,-oss,", false);
}

/// The library reads settings in all of these folders, the last one first: what the machine or the player has set
/// counts more than ours.
void OfferSettings()
{
    static const std::string folders = [] {
        const char* usual = std::getenv("XDG_CONFIG_DIRS");
        return Format("{0}:/etc/openal:{1}", usual && *usual ? usual : "/etc/xdg", Paths::Asset("settings/sound"));
    }();
    setenv("XDG_CONFIG_DIRS", folders.c_str(), true);
}
}

Voice::Voice(unsigned source, unsigned reverbSlot, float gain) : _source(source), _reverbSlot(reverbSlot)
{
    SetGain(gain);
}

Voice::~Voice()
{
    alDeleteSources(1, &_source);
}

void Voice::Play(unsigned buffer, float fromSeconds, const VoiceSettings& settings)
{
    alSourcei(_source, AL_BUFFER, static_cast<ALint>(buffer));
    alSourcef(_source, AL_SEC_OFFSET, fromSeconds);
    Apply(settings);
    alSourcePlay(_source);
}

void Voice::PlayInPieces(const AudioClip& clip, float fromSeconds, const VoiceSettings& settings)
{
    _stream.emplace(_source, clip, fromSeconds);
    Apply(settings);
    _stream->ReadOn();
}

void Voice::Advance()
{
    const bool wasSilent = _gain == 0;
    SetGain(Math::MoveTowards(_gain, _targetGain, std::min(Time::UnscaledDelta(), LongestStep) / FadeSeconds));
    // Real time is that of the frame's beginning, so the frame that silences it does not count yet.
    _silentSince = wasSilent && _gain == 0 ? std::min(_silentSince, Time::RealNow()) : Math::Infinity;
    if (_stream)
        _stream->ReadOn();
}

void Voice::SetGain(float gain)
{
    _gain = gain;
    alSourcef(_source, AL_MAX_GAIN, std::max(1.0f, gain));
    alSourcef(_source, AL_GAIN, gain);
}

void Voice::Apply(const VoiceSettings& settings)
{
    _targetGain = settings.Gain;
    alSourcef(_source, AL_PITCH, settings.Pitch);
    if (_stream)
        _stream->SetLooping(settings.Loop);
    else
        alSourcei(_source, AL_LOOPING, settings.Loop);
    // The library's listener looks along negative z.
    alSource3f(_source, AL_POSITION, settings.Direction.X, settings.Direction.Y, -settings.Direction.Z);
    alSourcef(_source, AL_SOURCE_RADIUS, SourceWidth);
    alSourcei(_source, AL_SOURCE_SPATIALIZE_SOFT, settings.IsDirected ? AL_TRUE : AL_AUTO_SOFT);
    alSource3i(_source, AL_AUXILIARY_SEND_FILTER, settings.Echoes ? _reverbSlot : AL_EFFECTSLOT_NULL, 0,
               AL_FILTER_NULL);
}

bool Voice::HasEnded() const
{
    ALint state = AL_STOPPED;
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    return state != AL_PLAYING && !(_stream && _stream->HasMore());
}

float Voice::PlayedSeconds() const
{
    if (_stream)
        return _stream->PlayedSeconds();
    float seconds = 0;
    alGetSourcef(_source, AL_SEC_OFFSET, &seconds);
    return seconds;
}

void Voice::Release()
{
    _targetGain = 0;
    _isReleased = true;
}

bool Voice::HasFadedOut() const
{
    return _isReleased && Time::RealNow() > _silentSince + SilentSeconds;
}

struct SoundDevice::Library
{
    /// Null if there is no output. It may take as long as a sound server needs to start.
    static std::unique_ptr<Library> Open(std::optional<int> offlineRate)
    {
        const ALCint offlineFormat[] = {ALC_FREQUENCY,
                                        offlineRate.value_or(0),
                                        ALC_FORMAT_CHANNELS_SOFT,
                                        ALC_STEREO_SOFT,
                                        ALC_FORMAT_TYPE_SOFT,
                                        ALC_FLOAT_SOFT,
                                        0};
        auto library = std::make_unique<Library>();
        library->Device = offlineRate ? alcLoopbackOpenDeviceSOFT(nullptr) : alcOpenDevice(nullptr);
        if (library->Device)
            library->Context = alcCreateContext(library->Device, offlineRate ? offlineFormat : nullptr);
        return library->Context ? std::move(library) : nullptr;
    }

    ~Library()
    {
        if (Context && alcGetCurrentContext() == Context)
            alcMakeContextCurrent(nullptr);
        if (Context)
            alcDestroyContext(Context);
        if (Device)
            alcCloseDevice(Device);
    }

    ALCdevice* Device = nullptr;
    ALCcontext* Context = nullptr;
};

bool SoundDevice::Open(std::optional<int> offlineRate)
{
    static const LoopHook endFrame(Phase::Draw, [] {
        if (current && current->IsLost())
        {
            LogSink::Info("The sound device is gone; everything plays silently until there is another");
            delete std::exchange(current, nullptr);
            if (!search.IsActive())
                search = Search();
        }
        if (current)
            current->EndFrame();
    });
    static const LoopHook close(Phase::EndSystems, Close);
    Close();
    SkipDriversWithoutCard();
    OfferSettings();
    Use(Library::Open(offlineRate), offlineRate);
    if (!current)
        LogSink::Info("There is no sound device; everything plays silently");
    return current;
}

Task<> SoundDevice::Search()
{
    while (!current)
    {
        const auto opening = RunInBackground([] { return Library::Open(std::nullopt); });
        Use(co_await opening, std::nullopt);
        if (current)
            LogSink::Info("There is a sound device again");
        // One that opens may be lost at once.
        co_await RealDelay(SecondsBetweenTries);
    }
}

void SoundDevice::Use(std::unique_ptr<Library> library, std::optional<int> offlineRate)
{
    if (library && alcMakeContextCurrent(library->Context))
        current = new SoundDevice(std::move(library), offlineRate);
}

SoundDevice* SoundDevice::Current()
{
    return current;
}

SoundDevice::SoundDevice(std::unique_ptr<Library> library, std::optional<int> offlineRate)
    : _library(std::move(library)), _offlineRate(offlineRate)
{
    alDistanceModel(AL_NONE);
    alGenAuxiliaryEffectSlots(1, &_reverbSlot);
    alGenEffects(1, &_reverb);
    alEffecti(_reverb, AL_EFFECT_TYPE, AL_EFFECT_REVERB);
    alEffectf(_reverb, AL_REVERB_GAIN, AL_REVERB_MAX_GAIN);
}

SoundDevice::~SoundDevice()
{
    _voices.clear();
    for (const auto& [clip, buffer] : _buffers)
        alDeleteBuffers(1, &buffer);
    alDeleteAuxiliaryEffectSlots(1, &_reverbSlot);
    alDeleteEffects(1, &_reverb);
}

bool SoundDevice::IsLost() const
{
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(_library->Device, ALC_CONNECTED, 1, &isConnected);
    return !isConnected;
}

Ref<Voice> SoundDevice::Start(const AudioClip& clip, float fromSeconds, const VoiceSettings& settings)
{
    ALuint source = 0;
    alGenSources(1, &source);
    if (source == 0)
        return nullptr;
    // One that goes on from its middle fades in; one that begins keeps its attack.
    const float gain = fromSeconds > 0 ? 0 : settings.Gain;
    Voice& voice = *_voices.emplace_back(std::make_unique<Voice>(source, _reverbSlot, gain));
    if (clip.IsLong())
        voice.PlayInPieces(clip, fromSeconds, settings);
    else
        voice.Play(BufferOf(clip), fromSeconds, settings);
    return &voice;
}

unsigned SoundDevice::BufferOf(const AudioClip& clip)
{
    unsigned& buffer = _buffers[&clip];
    if (buffer == 0)
        buffer = MakeBuffer(clip, clip.PieceFrom(0));
    return buffer;
}

void SoundDevice::EndFrame()
{
    std::erase_if(_voices, [](const std::unique_ptr<Voice>& voice) { return voice->HasFadedOut(); });
    DropUnusedBuffers();
    for (const std::unique_ptr<Voice>& voice : _voices)
        voice->Advance();
    UpdateReverb();
    if (_offlineRate)
        MixOffline();
}

void SoundDevice::DropUnusedBuffers()
{
    std::erase_if(_buffers, [](const auto& entry) {
        const auto& [clip, buffer] = entry;
        if (clip)
            return false;
        alDeleteBuffers(1, &buffer); // refused while a voice is still fading out on it
        return !alIsBuffer(buffer);
    });
}

void SoundDevice::UpdateReverb()
{
    const AudioListener* listener = AudioListener::Current();
    const Reverb reverb = ReverbZone::At(listener ? listener->GetTransform().Position() : Vector3::Zero);
    alAuxiliaryEffectSlotf(_reverbSlot, AL_EFFECTSLOT_GAIN, Math::Clamp01(reverb.Level));

    // The effect is dear, so it is not loaded before a zone is first entered.
    // After that it stays, to fade without a click.
    if (reverb.Level <= 0 || reverb.DecaySeconds == _reverbDecay)
        return;
    _reverbDecay = reverb.DecaySeconds;
    alEffectf(_reverb, AL_REVERB_DECAY_TIME,
              Math::Clamp(_reverbDecay, AL_REVERB_MIN_DECAY_TIME, AL_REVERB_MAX_DECAY_TIME));
    alAuxiliaryEffectSloti(_reverbSlot, AL_EFFECTSLOT_EFFECT, _reverb);
}

void SoundDevice::MixOffline()
{
    constexpr int Channels = 2;
    _unmixedFrames += static_cast<double>(Time::UnscaledDelta()) * *_offlineRate;
    const int frames = Math::RoundToInt(_unmixedFrames);
    if (frames <= 0)
        return;
    _unmixedFrames -= frames;
    _mix.resize(_mix.size() + frames * Channels);
    alcRenderSamplesSOFT(_library->Device, &_mix[_mix.size() - frames * Channels], frames);
}
}
