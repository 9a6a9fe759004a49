/*
 * Gives rendering tests a fixed screen and eye, and puts an object with one component into the
 * scene in a single call.
 */
#pragma once

#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Material.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/SceneObject.h"
#include "Support/EngineTest.h"

namespace Testing
{
/// A small black screen, and a camera ten metres before the origin.
class Stage : public EngineTest
{
protected:
    // Eye is initialised where it is declared, before this body runs, and so can be used here.
    Stage()
    {
        Engine::Screen::SetSize(160, 120);
        Eye.Background = Engine::Color::Black;
        Eye.GetTransform().SetPosition({0, 0, -10});
    }

    template <class T>
    static T& Add(Engine::Vector3 position = {}, Engine::SceneObject* parent = nullptr)
    {
        // The object is in place before the component is added, so the component never sees it
        // elsewhere.
        Engine::SceneObject& object = Engine::SceneObject::Create("Prop", parent);
        object.GetTransform().SetPosition(position);
        return object.AddComponent<T>();
    }

    template <class T = Engine::MeshVisual>
    static T& Show(const std::string& shape, Engine::Vector3 position, Engine::Color tint = {},
                   const std::string& material = "Unlit")
    {
        // Equal names give the same mesh and material, which lets visuals be drawn in one call.
        T& visual = Add<T>(position);
        visual.Mesh = Engine::Catalogue::Get<Engine::Mesh>("builtin/" + shape);
        visual.Material = Engine::Catalogue::Get<Engine::Material>("materials/" + material);
        visual.Tint = tint;
        return visual;
    }

    Engine::Camera& Eye = Add<Engine::Camera>();
};
}
