/*
 * Hands the camera to the sign's aligner and culler, and keeps one reward on view at a time.
 */
#include "Client/Stunts/Checks/RewardSign.h"

#include "Client/CameraSystem/CameraDistanceCuller.h"
#include "Client/Environment/FaceAligner.h"
#include "Client/UI/Currency/MoneyView.h"

namespace Game
{
DESCRIBE_TYPE(RewardSign, Component, FIELD(_moneyView), FIELD(_transformCanvas), FIELD(_transformRotatePoint),
              FIELD(_faceAligner), FIELD(_culler));

void RewardSign::Init()
{
    _faceAligner->Init({_transformCanvas, _transformRotatePoint, InputParams()}).AddTo(Disposables());
    _culler->Init({InputParams()}).AddTo(Disposables());
    AtDispose([this] { _reward.Clear(); });
}

void RewardSign::Show(const RewardMoney& reward)
{
    // The old view ends before Init runs on the same MoneyView; the assignment alone would end it
    // afterwards.
    _reward.Clear();
    _reward = _moneyView->Init(reward);
}
}
