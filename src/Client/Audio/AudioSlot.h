#pragma once

#include "Client/Audio/Audio.h"

namespace Game
{
class AudioLayer;

/// The layer of a type in the client's sound system; none in a scene without one.
Ref<AudioLayer> FindAudioLayer(AudioTypes type);

/// Plays a clip once, as loud wherever the listener is.
void PlayFlat(AudioTypes type, const std::string& address);

/// Owns one sound at a time, by its layer and id. The sound ends with the slot.
class AudioSlot
{
public:
    AudioSlot() = default;
    AudioSlot(const AudioSlot&) = delete;
    AudioSlot& operator=(const AudioSlot&) = delete;
    ~AudioSlot() { Clear(); }

    /// Cuts off the sound before. Null if the new one is not played.
    Audio* Play(AudioTypes type, Ref<AudioClip> clip, const AudioSettings& settings, const AudioPlace& place = {});
    /// Null once the sound has ended. Not to be kept.
    Audio* Find() const;
    /// Does nothing once the sound has ended.
    void Tune(float volume, float pitch);
    /// Ends the sound at once.
    void Clear();
    /// Lets the sound fade out by itself, so that the next one does not cut it off.
    void FadeOut();
    /// Lets the sound play to its end, even when the slot ends before.
    void LetGo() { _id = Audio::NoId; }

private:
    Ref<AudioLayer> _layer;
    int _id = Audio::NoId;
};
}
