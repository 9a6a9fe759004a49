#include "Engine/Audio/ClipStream.h"

#include "Engine/Audio/AudioClip.h"

#include <AL/al.h>

#include <cmath>

namespace Engine
{
unsigned MakeBuffer(const AudioClip& clip, const std::vector<int16_t>& samples)
{
    unsigned buffer = 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, clip.Channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 samples.size() * sizeof samples[0], clip.SampleRate());
    return buffer;
}

ClipStream::ClipStream(unsigned source, const AudioClip& clip, float fromSeconds)
    : _source(source), _clip(&clip),
      _next(std::min(static_cast<size_t>(fromSeconds * clip.SampleRate()) * clip.Channels(), clip.SampleCount()))
{
}

ClipStream::~ClipStream()
{
    for (const Piece& piece : _pieces)
        alDeleteBuffers(1, &piece.Buffer);
}

void ClipStream::ReadOn()
{
    constexpr size_t PiecesAhead = 3;
    ALint heard = 0;
    alGetSourcei(_source, AL_BUFFERS_PROCESSED, &heard);
    for (; heard > 0; --heard)
    {
        alSourceUnqueueBuffers(_source, 1, &_pieces.front().Buffer);
        alDeleteBuffers(1, &_pieces.front().Buffer);
        _pieces.pop_front();
    }
    while (_pieces.size() < PiecesAhead && HasMore())
    {
        if (_next == _clip->SampleCount())
            _next = 0;
        if (!_reading)
            _reading = _clip->ReadPieceFrom(_next);
        if (!_reading->IsDone())
            break;
        Queue(_reading->Result());
        _reading.reset();
    }

    ALint state = AL_INITIAL;
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING && !_pieces.empty())
        alSourcePlay(_source);
}

bool ClipStream::HasMore() const
{
    return _clip && (_loops || _next < _clip->SampleCount());
}

void ClipStream::Queue(const std::vector<int16_t>& samples)
{
    const Piece& piece = _pieces.emplace_back(Piece{MakeBuffer(*_clip, samples), _next});
    alSourceQueueBuffers(_source, 1, &piece.Buffer);
    _next += samples.size();
}

float ClipStream::PlayedSeconds() const
{
    if (!_clip)
        return 0;
    float sinceFirstPiece = 0;
    if (!_pieces.empty())
        alGetSourcef(_source, AL_SEC_OFFSET, &sinceFirstPiece);
    const size_t first = _pieces.empty() ? _next : _pieces.front().First;
    const float start = static_cast<float>(first / _clip->Channels()) / _clip->SampleRate();
    return std::fmod(start + sinceFirstPiece, _clip->Length());
}
}
