#pragma once

#include "Engine/Canvas/Canvas.h"
#include "Engine/Input/Input.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Support/EngineTest.h"

namespace Testing
{
/// A canvas over the screen of 1280 x 720, unscaled, and a mouse to use it with.
class CanvasTest : public EngineTest
{
protected:
    /// `children` is the JSON of the objects on a new canvas, without the brackets around the list.
    Engine::SceneObject& Show(const std::string& children)
    {
        const std::string address = "Canvas" + std::to_string(++_canvasCount);
        WriteAsset(address + ".json",
                   R"({"Components": [{"Type": "Canvas"}, {"Type": "HitTester"}], "Children": [)" + children + "]}");
        _root = &Engine::Instantiate(*Engine::Catalogue::Get<Engine::SceneObject>(address));
        return *_root;
    }

    /// On the canvas shown last.
    template <class T = Engine::UiRect>
    T& At(std::string_view path) const
    {
        return *Engine::Ref<T>(Engine::Ref<Engine::SceneObject>(_root->FindChild(path))->Find<T>());
    }

    static void Click(Engine::Vector2 point)
    {
        Engine::Input::Send::Click(point);
        RunFrames(2);
    }

    static void Press(Engine::Vector2 point)
    {
        Engine::Input::Send::PointerTo(point);
        Engine::Input::Send::Press(Engine::Key::MouseLeft);
        RunFrames();
    }

    static void MoveTo(Engine::Vector2 point)
    {
        Engine::Input::Send::PointerTo(point);
        RunFrames();
    }

    static void Release()
    {
        Engine::Input::Send::Release(Engine::Key::MouseLeft);
        RunFrames();
    }

private:
    Engine::Ref<Engine::SceneObject> _root;
    int _canvasCount = 0;
};

MATCHER_P4(IsRect, x, y, width, height, "")
{
    *result_listener << "it is " << arg.X << ", " << arg.Y << ", " << arg.Width << ", " << arg.Height;
    return Distance(arg.Min(), Engine::Vector2(x, y)) < 0.1f &&
           Distance(arg.Size(), Engine::Vector2(width, height)) < 0.1f;
}
}
