#pragma once

#include "Engine/Base/Ref.h"
#include "Engine/Tasks/Task.h"

#include <deque>
#include <optional>

namespace Engine
{
class AudioClip;

/// The sound library's copy of some samples of a clip.
unsigned MakeBuffer(const AudioClip& clip, const std::vector<int16_t>& samples);

/// Feeds a source of the sound library with a long clip, some seconds ahead of what is heard: a whole piece of music
/// would take megabytes. The disk is read beside the main loop.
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
    /// Call it in every frame. It starts the source with the first piece; one that fell silent in a long frame goes on
    /// from there.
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

    void Queue(const std::vector<int16_t>& samples);

    unsigned _source;
    Ref<const AudioClip> _clip;
    size_t _next;
    /// What comes from `_next` on, once it has been asked for.
    std::optional<Task<std::vector<int16_t>>> _reading;
    bool _loops = false;
    std::deque<Piece> _pieces;
};
}
