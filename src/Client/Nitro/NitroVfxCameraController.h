#pragma once

#include "Client/Audio/AudioSlot.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class ParticleEmitter;
class Visual;
}

namespace Game
{
class NitroRuntimeModel;

/// Darkens the edges of the picture, by a sheet in front of the camera.
class NitroVfxVignetteController final : public InitializableComponent<>
{
    GAME_COMPONENT(NitroVfxVignetteController, Unit)

    void SetState(bool state) { _state = state; }
    /// 0..1
    float Intensity() const { return _share * _endIntensity; }

protected:
    void Init() override;

private:
    void Show(float share);

    Ref<Visual> _sheet;
    /// Seconds in which it comes, and goes.
    float _effectTime = 0.5f;
    float _endIntensity = 0.5f;

    bool _state = false;
    float _share = 0;
};

struct NitroVfxCameraControllerParams
{
    Ref<Game::NitroRuntimeModel> NitroRuntimeModel;
};

/// What only the own rider gets of nitro: streaks that rush past, darker edges, and the roar.
class NitroVfxCameraController final : public InitializableComponent<NitroVfxCameraControllerParams>
{
    GAME_COMPONENT(NitroVfxCameraController, NitroVfxCameraControllerParams)

protected:
    void Init() override;

private:
    void Show(bool isActive);

    Ref<NitroVfxVignetteController> _vignette;
    Ref<ParticleEmitter> _castAndLoop;
    Ref<AudioClip> _startClip;
    Ref<AudioClip> _loopClip;
    AudioSettings _startSettings = AudioSettings::Default2D();
    AudioSettings _loopSettings = AudioSettings::Default2D();

    AudioSlot _start;
    AudioSlot _loop;
};
}
