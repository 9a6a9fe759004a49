#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/Game.h"

namespace Game
{
class IPlayer;
class NitroRuntimeModel;
class NitroRuntimeSettings;
namespace WebContent
{
struct NitroSettings;
}

/// Burns the fuel between a start and a stop, an empty tank or a crash.
class NitroRuntimeController final : public Object
{
public:
    NitroRuntimeController(Ref<IPlayer> player, NitroRuntimeModel& model, const WebContent::NitroSettings& settings);

    bool CanStartNitro() const;
    /// The first fuel goes one period later.
    void Start();
    void Stop();
    void Dispose();

private:
    Ref<IPlayer> _player;
    NitroRuntimeModel& _model;
    const WebContent::NitroSettings& _settings;
    DisposableSlot _consumption;
    DisposableGroup _disposables;
};

/// Lets the engine rev faster and higher while nitro burns. The power ramps up, and down again at the same rate.
class NitroAccelerationController final : public Object
{
public:
    NitroAccelerationController(NitroRuntimeModel& model, Ref<IPlayer> player, Ref<NitroRuntimeSettings> settings);

    void Dispose() { _frames.Clear(); }

private:
    void Tick();

    NitroRuntimeModel& _model;
    Ref<IPlayer> _player;
    Ref<NitroRuntimeSettings> _settings;
    /// The place on the ramp, 0..1.
    float _ramp = 0;
    DisposableSlot _frames;
};

/// Pushes a flying bike along its way, but never down, as long as there is power.
class NitroAirController final : public Object
{
public:
    NitroAirController(const NitroRuntimeModel& model, Ref<IPlayer> player, float flyCoefficient);

    void Dispose() { _steps.Clear(); }

private:
    DisposableSlot _steps;
};
}
