#pragma once

#include "Runtime/Game.h"

#include <span>
#include <string>

namespace Game
{
class Content;
class NitroRuntimeModel;

/// Fills the tank for what the player does well, never above its brim.
class NitroRefillController final
{
public:
    NitroRefillController(NitroRuntimeModel& model, const Content& content) : _model(model), _content(content) {}

    /// Each stunt that was completed in the jump adds its share.
    void OnStuntResult(int points, std::span<const std::string> completedStunts) const;
    void OnDangerousDriving(int points) const;
    /// Whatever the result; it may also take fuel away.
    void OnBikeDeliveryFinished() const;

private:
    int FuelFor(int points) const;

    NitroRuntimeModel& _model;
    const Content& _content;
};
}
