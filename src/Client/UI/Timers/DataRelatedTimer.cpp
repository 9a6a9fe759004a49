/*
 * Writes the time left to a label, rereading it from the caller's resolver at the start, on each
 * interval tick and on each language change.
 */
#include "Client/UI/Timers/DataRelatedTimer.h"

#include "Client/UI/Timers/TimeSpanExtensions.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"
#include "WebContent/LanguageProvider.h"

namespace Game
{
DESCRIBE_TYPE(DataRelatedTimer, Component, FIELD(_textTimer));

void DataRelatedTimer::Init()
{
    // `StartWith` fills the label at once instead of after the first tick.
    Streams::Interval(1)
        .Merge(LanguageProvider::LanguageChanged())
        .StartWith()
        .Subscribe([this] {
            _textTimer->SetText(TimeSpanExtensions::LocalizedShortTimeFormat(InputParams().TimeLeftResolver()));
        })
        .AddTo(Disposables());
}
}
