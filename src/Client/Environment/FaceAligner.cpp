#include "Client/Environment/FaceAligner.h"

namespace Game
{
DESCRIBE_TYPE(FaceAligner, Component);

void FaceAligner::OnFrame()
{
    const auto& [canvas, content, camera] = InputParams();
    if (canvas && content && camera)
        content->SetLocalRotation(Quaternion::FromEuler(0, Dot(canvas->Forward(), camera->Forward()) < 0 ? 180 : 0, 0));
}
}
