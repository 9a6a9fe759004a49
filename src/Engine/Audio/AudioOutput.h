#pragma once

#include <vector>

/// Where sound goes. Until it is opened, and again after `Loop::Reset`, everything plays silently.
namespace Engine::AudioOutput
{
constexpr int OfflineSampleRate = 44100;

/// The machine's sound device. False, with a note in the log, if it has none.
bool OpenDevice();
/// Mixes into memory instead, as much in each frame as the frame lasts.
bool OpenOffline();
/// What was mixed offline since the last call; left and right alternate.
std::vector<float> TakeMix();
}
