#pragma once

#include "Client/ClientDependenciesAsset.h"
#include "Client/DebugWindow/DebugActions.h"
#include "Client/DebugWindow/DebugHotKeyService.h"

namespace Game
{
struct WorldDebugContext;

/// An action of a page, in the table of that page: `{"SkipTutorial", &DebugCheatsPage::SkipTutorial}`. It gets a
/// control with its name as the title.
template <class Page>
struct DebugActionEntry
{
    std::string_view Name;
    std::variant<void (Page::*)(), void (Page::*)(int), void (Page::*)(std::string), void (Page::*)(bool),
                 void (Page::*)(bool, int), void (Page::*)(int, int)>
        Method;
    /// Triggers it from the keyboard.
    Key Code = Key::None;
    /// Given for an action that takes the index of one of them.
    std::vector<std::string> Options = {};
};

/// A page of the debug window. It is active while its tab is selected.
class DebugPage : public Component
{
    RECORD(DebugPage)

    static const ClientDependenciesAsset& Client() { return ClientDependenciesAsset::Instance(); }

    /// The client's services stand, at the start and after each restart. An override of these three calls the one here.
    virtual void Init() {}
    virtual void OnWorldLoaded(WorldDebugContext& world) { _world = &world; }
    virtual void OnWorldUnloaded() { _world = nullptr; }

    Observable<> OnRequestDebugWindowClose() const { return _requestDebugWindowClose; }

protected:
    /// Makes them in the order of the table, once; another call does nothing.
    template <class Page>
    void CreateDebugActions(const std::vector<DebugActionEntry<Page>>& table)
    {
        if (std::exchange(_hasActions, true))
            return;
        for (const DebugActionEntry<Page>& entry : table)
            std::visit([&](auto method) { AddDebugActionUi(entry, Bind(method)); }, entry.Method);
    }

    DebugActionAbstract& AddDebugActionUi(std::string_view title, const DebugCallback& action, Key code = Key::None,
                                          const std::vector<std::string>& options = {});
    void RequestDebugWindowClose() { _requestDebugWindowClose.Execute(); }

    /// Null without a world.
    WorldDebugContext* _world = nullptr;
    /// The parent of the controls.
    Ref<SceneObject> _actions;
    /// Is told of every switch among them; may be none.
    Ref<ActiveCheatsInfo> _cheatsInfo;

private:
    template <class Page>
    void AddDebugActionUi(const DebugActionEntry<Page>& entry, const DebugCallback& action)
    {
        AddDebugActionUi(entry.Name, action, entry.Code, entry.Options);
    }

    template <class Page, class... Inputs>
    DebugCallback Bind(void (Page::*method)(Inputs...))
    {
        return std::function<void(Inputs...)>(std::bind_front(method, static_cast<Page*>(this)));
    }

    bool _hasActions = false;
    DebugHotKeyService _debugHotKeyService;
    ReactiveCommand<> _requestDebugWindowClose;
};
}
