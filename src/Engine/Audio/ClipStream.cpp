#include "Engine/Audio/ClipStream.h"

#include "Engine/Audio/AudioClip.h"

#include <AL/al.h>

namespace Engine
{
unsigned MakeBuffer(const AudioClip& clip, size_t firstSample)
{
    const std::vector<int16_t> samples = clip.PieceFrom(firstSample);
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
        QueueNextPiece();

    ALint state = AL_INITIAL;
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED && !_pieces.empty())
        alSourcePlay(_source);
}

bool ClipStream::HasMore() const
{
    return _clip && (_loops || _next < _clip->SampleCount());
}

void ClipStream::QueueNextPiece()
{
    if (_next == _clip->SampleCount())
        _next = 0;
    const Piece& piece = _pieces.emplace_back(Piece{MakeBuffer(*_clip, _next), _next});
    alSourceQueueBuffers(_source, 1, &piece.Buffer);
    _next = std::min(_next + AudioClip::PieceLength, _clip->SampleCount());
}

float ClipStream::PlayedSeconds() const
{
    if (_pieces.empty() || !_clip)
        return 0;
    float sinceFirstPiece = 0;
    alGetSourcef(_source, AL_SEC_OFFSET, &sinceFirstPiece);
    const float start = static_cast<float>(_pieces.front().First / _clip->Channels()) / _clip->SampleRate();
    return std::fmod(start + sinceFirstPiece, _clip->Length());
}
}
