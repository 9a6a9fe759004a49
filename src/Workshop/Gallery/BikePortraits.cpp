#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Texture.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Tasks/Waits.h"
#include "WebContent/Content.h"
#include "Workshop/Gallery/ShowBike.h"

namespace Game
{
struct PortraitPose
{
    RECORD(PortraitPose)

    /// Follows the bike's name in the name of the file.
    std::string Suffix;
    /// Switched off; it is copied for each bike.
    Ref<ShowBike> Stage;
};

/// Renders each bike of the game data in its own colour into the pictures that its preset names, and quits.
class BikePortraits final : public Component
{
    OBJECT_TYPE(BikePortraits)

private:
    static constexpr int Width = 640;
    static constexpr int Height = 400;
    static constexpr float SettlingSeconds = 1;

    void OnStarted() override { RenderAll().AddTo(_disposables); }

    Task<> RenderAll()
    {
        Screen::SetSize(Width, Height);
        const auto content = Content::LoadShipped();
        for (const WebContent::Bikes& bike : content->Bikes)
        {
            const std::string name = bike.Title;
            for (const PortraitPose& pose : _poses)
            {
                const Ref stage = &Instantiate(*pose.Stage, {.IsActive = true});
                stage->Choose(*content, bike);
                co_await Delay(SettlingSeconds);
                Files::Write(Paths::Assets() + "/pictures/bikes/" + name + pose.Suffix + ".png", CutOut());
                stage->GetSceneObject().DestroyImmediate();
            }
        }
        Loop::RequestQuit();
    }

    /// What differs between a picture on black and one on white is where the background shows.
    std::string CutOut() const
    {
        _camera->Background = Color::White;
        const std::unique_ptr<Texture> onWhite = Renderer::TakePicture();
        _camera->Background = Color::Black;
        const std::unique_ptr<Texture> onBlack = Renderer::TakePicture();

        Texture picture(Width, Height);
        for (int y = 0; y < Height; ++y)
            for (int x = 0; x < Width; ++x)
            {
                const Color seen = onBlack->GetPixel(x, y);
                const float cover = 1 - (onWhite->GetPixel(x, y).G - seen.G);
                Color color = cover > 0 ? seen * (1 / cover) : Color::Black;
                color.A = cover;
                picture.SetPixel(x, y, color);
            }
        return picture.EncodePng();
    }

    Ref<Camera> _camera;
    std::vector<PortraitPose> _poses;
    DisposableGroup _disposables;
};

DESCRIBE(PortraitPose, FIELD(Suffix), FIELD(Stage));
DESCRIBE_TYPE(BikePortraits, Component, FIELD(_camera), FIELD(_poses));
}
