#pragma once

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Windows/WindowManager.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Scene/Scene.h"
#include "Runtime/TemplatePool.h"
#include "Shared/PartsTest.h"

namespace Testing
{
/// Windows, phrases and a player on the small game data, whose server says what the test tells it to.
class InterfaceTest : public PartsTest
{
protected:
    explicit InterfaceTest(Game::IAdvertSystem* adverts = nullptr) : PartsTest(adverts)
    {
        auto& localization = Engine::SceneObject::Create("Phrases").AddComponent<Game::LocalizationSystem>();
        Client.Set({.Content = GameData.get(),
                    .User = &Me,
                    .WindowManager = &Windows,
                    .TemplatePool = &Engine::SceneObject::Create("Pool").AddComponent<Game::TemplatePool>(),
                    .LocalizationSystem = &localization});
        localization.Init({}).AddTo(Owner);
        Link.Answer(); // the call that stores the language
        Windows.SubscribeToUserActiveState(Engine::Streams::Return(Game::UserActiveState::InCity)).AddTo(Owner);
    }

    ~InterfaceTest() override
    {
        Windows.CloseAllWindowsImmediately();
        Owner.Clear();
    }

    template <class T>
    static T& Make(const std::string& address)
    {
        return Engine::Instantiate(*Engine::Catalogue::Get<T>(address));
    }

    /// Throws if there is no such child, or it has no `T`.
    template <class T>
    static T& At(const Engine::Component& root, std::string_view path)
    {
        return *Engine::Ref(Engine::Ref(root.GetSceneObject().FindChild(path))->template Find<T>());
    }

    /// Until windows have come and gone.
    static void Settle() { RunSeconds(0.4f); }

    static std::string MoneySection(const std::string& code, int amount)
    {
        return R"("money":{"money":[{"code":")" + code + R"(","amount":)" + std::to_string(amount) + "}]}";
    }
    void SetBalance(const std::string& code, int amount) { Apply(MoneySection(code, amount)); }

    Game::ClientDependenciesAsset& Client = Game::ClientDependenciesAsset::Instance();
    Game::WindowManager Windows{Make<Game::WindowPool>("templates/ui/WindowPool")};
    Engine::DisposableGroup Owner;
};
}
