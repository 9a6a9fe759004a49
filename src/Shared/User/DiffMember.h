#pragma once

// Naming one section of a diff without knowing the others, so that a part's header brings only its own.

#include "Engine/Base/RecordDesc.h"

#include <optional>
#include <string_view>

namespace Game
{
struct Diff;

/// `&Diff::money`
template <class Section>
using DiffMember = std::optional<Section> Diff::*;

const Diff& EmptyDiff();

/// The key of the document that holds this field of `Diff`; empty for the section that is not stored.
std::string_view DocumentKey(const Engine::FieldDesc& section);

/// The field of `Diff` whose value lies at `section` inside `diff`.
const Engine::FieldDesc& SectionField(const Diff& diff, const void* section);

template <class Section>
const Engine::FieldDesc& SectionField(DiffMember<Section> member)
{
    return SectionField(EmptyDiff(), &(EmptyDiff().*member));
}
}
