/*
 * Joins parameter lists, brings the texts of an event into one form as it is built, and prints
 * events for developers.
 */
#include "Analytics/AnalyticEvent.h"

#include "Analytics/AnalyticsHelper.h"
#include "Runtime/Extensions/StringExtensions.h"

namespace Game
{
// `earlier` is a copy, so neither argument changes: {a: 1, b: 2} | {b: 3, c: 4} gives {a: 1, b: 3,
// c: 4}.
AnalyticParameters operator|(AnalyticParameters earlier, const AnalyticParameters& later)
{
    for (const auto& [key, value] : later)
        earlier.Set(key, value);
    return earlier;
}

AnalyticEvent::AnalyticEvent(std::string id, AnalyticParameters data) : ID(std::move(id)), Data(std::move(data))
{
    // Keys, the ID and values that are no text stay as they are.
    for (auto& [key, value] : Data)
        if (value.IsText())
            value = AnalyticsHelper::ConvertToAnalyticsFormats(value.AsText());
}

std::string AnalyticEvent::ToString() const
{
    std::string text = Format("EventId: {0}, data:\n", Colorize(ID, Color(0, 1, 1)));
    for (const auto& [key, value] : Data)
        text += Format("\t[{0}] {1} [{2}],\n", Colorize(key, Color(0, 1, 0)), Colorize("is", Color(0.5f, 0.5f, 0.5f)),
                       value.IsText() ? value.AsText() : value.ToText());
    return text;
}
}
