/*
 * Keeps the pending scroll in one slot, so that a later request takes the place of an earlier one.
 */
#include "Client/UI/Lists/CustomScrollView.h"

#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(CustomScrollView, ScrollView);

void CustomScrollView::ScrollSoonTo(float fraction)
{
    _wait = Streams::FrameTimer(1, Phase::EndOfFrame).Subscribe([this, fraction] { SetVerticalPosition(fraction); });
}
}
