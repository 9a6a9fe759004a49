#include "Client/Environment/FaceAligner.h"

namespace Game
{
DESCRIBE_TYPE(FaceAligner, Component);

void FaceAligner::OnFrame()
{
    const auto& [canvas, content, camera] = InputParams();
    if (!canvas || !content || !camera)
        return;
    // By where the camera is: one that looks past the sign may face the other way.
    const bool isBehind = Dot(canvas->Forward(), canvas->Position() - camera->Position()) < 0;
    content->SetLocalRotation(Quaternion::FromEuler(0, isBehind ? 180 : 0, 0));
}
}
