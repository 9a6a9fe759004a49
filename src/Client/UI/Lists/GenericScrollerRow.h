#pragma once

#include "Client/UI/Lists/GenericScroller.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
/// A row of a `GenericScroller` that shows several models side by side, for a grid. `View` is an initialisable
/// component whose record is the model, with `Refresh()` and `OnClicked()`.
template <class Model, class View>
class GenericScrollerRow : public GenericScrollerView<std::vector<Model>, Model>
{
public:
    /// Keeps their order; the last row may be shorter.
    static std::vector<std::vector<Model>> SeparateByColumnCount(const std::vector<Model>& models, size_t columns)
    {
        std::vector<std::vector<Model>> rows((models.size() + columns - 1) / columns);
        for (size_t index = 0; index < models.size(); ++index)
            rows[index / columns].push_back(models[index]);
        return rows;
    }

    Observable<Model> OnClicked() final { return _clicked; }

protected:
    Ref<View> _viewTemplate;

private:
    void Init() final
    {
        for (const Model& model : this->InputParams())
        {
            View& view = this->Client().TemplatePool->Get(_viewTemplate, model, &this->GetSceneObject());
            view.GetTransform().SetLocalScale(Vector3::One);
            view.OnClicked()
                .Subscribe([this](const Model& clicked) { _clicked.Execute(clicked); })
                .AddTo(view.Disposables());
            _instances.emplace_back(&view.AddTo(this->Disposables()));
        }
    }

    void Refresh() final
    {
        for (const Ref<View>& view : _instances)
            view->Refresh();
    }

    void Deinit() final { _instances.clear(); }

    std::vector<Ref<View>> _instances;
    ReactiveCommand<Model> _clicked;
};
}
