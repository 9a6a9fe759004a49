/*
 * Fades a tinted sheet in and out, and switches particles and two sounds when the nitro model's
 * active flag changes. The camera controller initialises the vignette, then just tells it the
 * wanted state; the vignette moves its own share towards that state frame by frame.
 */
#include "Client/Nitro/NitroVfxCameraController.h"

#include "Client/Nitro/NitroRuntimeModel.h"
#include "Engine/Audio/AudioClip.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Visuals/ParticleEmitter.h"

namespace Game
{
DESCRIBE_TYPE(NitroVfxVignetteController, Component, FIELD(_sheet), FIELD(_effectTime), FIELD(_endIntensity));
DESCRIBE_TYPE(NitroVfxCameraController, Component, FIELD(_vignette), FIELD(_castAndLoop), FIELD(_startClip),
              FIELD(_loopClip), FIELD(_startSettings), FIELD(_loopSettings));

void NitroVfxVignetteController::Init()
{
    const auto fade = [this] {
        // The share runs from 0 to 1, so with 0.5 s a frame of 0.02 s moves it by 0.04. A time of
        // 0 takes a step of 1, which ends the fade in one frame and avoids the division by zero.
        Show(Math::MoveTowards(_share, _state ? 1 : 0, _effectTime > 0 ? Time::Delta() / _effectTime : 1));
    };
    Streams::EveryFrame().Subscribe(fade).AddTo(Disposables());
    AtDispose([this] { Show(0); });
}

void NitroVfxVignetteController::Show(float share)
{
    _share = share;
    _sheet->Tint.A = Intensity();
    _sheet->SetEnabled(share > 0);
}

void NitroVfxCameraController::Init()
{
    _vignette->Init({}).AddTo(Disposables());
    InputParams().NitroRuntimeModel->IsActive().Subscribe([this](bool is) { Show(is); }).AddTo(Disposables());
    AtDispose([this] { Show(false); });
}

void NitroVfxCameraController::Show(bool isActive)
{
    _vignette->SetState(isActive);
    _castAndLoop->Stop();
    _loop.FadeOut();
    if (!isActive)
        return;
    _castAndLoop->Play();
    _start.Play(AudioTypes::EngineSound, _startClip, _startSettings);
    _loop.Play(AudioTypes::EngineSound, _loopClip, _loopSettings);
}
}
