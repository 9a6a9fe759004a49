#pragma once

#include "Engine/Base/Ref.h"

#include <deque>

namespace Engine
{
class AudioClip;

/// The sound library's copy of a piece of a clip: all of a short one.
unsigned MakeBuffer(const AudioClip& clip, size_t firstSample);

/// Feeds a source of the sound library with a long clip, some seconds ahead of what is heard: a whole piece of music
/// would hold up some frames and take megabytes.
class ClipStream
{
public:
    ClipStream(unsigned source, const AudioClip& clip, float fromSeconds);
    ClipStream(const ClipStream&) = delete;
    ClipStream& operator=(const ClipStream&) = delete;
    /// The source has to be gone.
    ~ClipStream();

    /// The library could repeat only the pieces that it has.
    void SetLooping(bool loops) { _loops = loops; }
    /// Call it in every frame. A source that fell silent in a long one goes on from there.
    void ReadOn();
    bool HasMore() const;
    float PlayedSeconds() const;

private:
    struct Piece
    {
        unsigned Buffer;
        /// Where in the clip it begins, in samples.
        size_t First;
    };

    void QueueNextPiece();

    unsigned _source;
    Ref<const AudioClip> _clip;
    size_t _next;
    bool _loops = false;
    std::deque<Piece> _pieces;
};
}
