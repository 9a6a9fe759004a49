/*
 * Turns a transform's position, polled once per tick of a phase, into a stream of grid cells.
 */
#include "Client/City/DynamicViewGrid.h"

namespace Game
{
Observable<Vector2Int> ObserveCellIndexChanged(Ref<Transform> transform, int cellSize, Phase phase)
{
    // The life check stands before `Map`, so a transform that is gone ends the stream before its
    // position is read.
    return Streams::Every(phase)
        .StartWith()
        .TakeWhile([transform] { return static_cast<bool>(transform); })
        .Map([=] { return ToGridIndex(transform->Position(), cellSize); })
        .SkipRepeats();
}
}
