#pragma once

// A list of rows, of which only those in view exist. It is a field of the window that shows it:
//
//     class HourRow final : public GenericScrollerView<int>
//     {
//         OBJECT_TYPE(HourRow)
//
//     private:
//         void Init() override { _title->SetText(std::to_string(InputParams())); }
//
//         Ref<Label> _title;
//     };
//     DESCRIBE_TYPE(HourRow, ListCell, FIELD(_title));
//
//     GenericScroller<HourRow> _hours;
//     // in the window's template: "Hours": { "Scroller": "#Panel/List", "ViewTemplate": "templates/HourRow" }
//     _hours.Init({8, 9, 10}).AddTo(Disposables());
//
// A row that can be picked derives from `SelectableItemSlotViewBase` instead.

#include "Client/ClientDependenciesAsset.h"
#include "Engine/Canvas/RecyclingList.h"

namespace Game
{
/// A cell whose bindings last from being filled until it is recycled.
class BoundListCell : public ListCell
{
public:
    static const ClientDependenciesAsset& Client() { return ClientDependenciesAsset::Instance(); }

    /// The bindings to what it shows now.
    DisposableGroup& Disposables() { return _disposables; }
    virtual void Dispose() { _disposables.Clear(); }

private:
    void OnDestroyed() override { _disposables.Clear(); }

    DisposableGroup _disposables;
};

/// A row that shows one model of type `Data`, and reports clicks with a `Click`.
template <class Data, class Click = Unit, class Cell = BoundListCell>
class GenericScrollerView : public Cell
{
public:
    using DataModel = Data;
    using ClickModel = Click;

    void SetData(Data model)
    {
        _inputParams = std::move(model);
        Init();
    }
    const Data& InputParams() const { return _inputParams; }
    /// Never fires unless the row overrides it.
    virtual Observable<Click> OnClicked() { return {}; }

    void RefreshCellView() final { Refresh(); }
    void Dispose() final
    {
        Cell::Dispose();
        Deinit();
    }

protected:
    /// Shows `InputParams()`.
    virtual void Init() = 0;
    virtual void Refresh() {}
    virtual void Deinit() {}

private:
    Data _inputParams{};
};

/// All of a `GenericScroller` that does not depend on its rows.
class GenericScrollerBase : public Object, public IListSource
{
    RECORD(GenericScrollerBase)

    /// Goes to a row at once, and without a word to `Snapped`.
    void SnapTo(int dataIndex) const { _scroller->SnapTo(dataIndex); }
    /// Has `Snapped` tell at once where the list is about to come to rest.
    void FinishSnapping() const { _scroller->FinishSnapping(); }
    void JumpTo(RecyclingList::Jump jump) const { _scroller->JumpTo(std::move(jump)); }
    /// Draws back a little and then rushes to a row, so that the player sees where it lies.
    void RushTo(int dataIndex) const;
    void ResetPosition() const { _scroller->SetScrollPosition(0); }
    /// What `Init` takes to show other rows at the same place.
    float ScrollFraction() const { return _scroller->ScrollFraction(); }
    /// Has the rows in view run their `Refresh`. When the models change, call `Init` again.
    void Refresh() const { _scroller->RefreshCells(); }

protected:
    void Load(float place);
    void Unload();

    Ref<RecyclingList> _scroller;
    Ref<BoundListCell> _viewTemplate;

private:
    float GetCellViewSize(int dataIndex) final;
    virtual const ListCell& TemplateOf(int dataIndex) const = 0;
    virtual void OnSnapped(ListCell& cell) = 0;

    /// Rows that do not fill the list share its length, up to so many times their own.
    float _widestStretch = 1;

    DisposableGroup _listEvents;
};

template <class View>
class GenericScroller final : public GenericScrollerBase
{
public:
    using DataModel = typename View::DataModel;
    using ClickModel = typename View::ClickModel;

    /// May be called again, to show other models. `place` is a fraction of the way that the list scrolls. The handle
    /// empties the list.
    Disposable Init(std::vector<DataModel> models, float place = 0)
    {
        _models = std::move(models);
        Load(place);
        return Disposable::Of(this);
    }
    void Dispose()
    {
        Unload();
        _models.clear();
    }

    /// Call it before `Init` for rows of several kinds. `templateFor` gives the template for a model, or none for the
    /// usual one.
    void SetTemplates(std::function<Ref<const View>(const DataModel&)> templateFor)
    {
        _templateFor = std::move(templateFor);
    }

    const std::vector<DataModel>& Models() const { return _models; }
    Observable<ClickModel> Clicked() const { return _clicked; }
    /// The player let the list come to rest on this row.
    Observable<DataModel> Snapped() const { return _snapped; }

    std::vector<Ref<View>> GetActiveItems() const
    {
        std::vector<Ref<View>> views;
        for (const Ref<ListCell>& cell : _scroller->ActiveCells())
            views.push_back(cell.As<View>());
        return views;
    }

private:
    int GetNumberOfCells() override { return static_cast<int>(_models.size()); }

    const View& TemplateOf(int dataIndex) const override
    {
        const Ref<const View> special = _templateFor ? _templateFor(_models.at(dataIndex)) : nullptr;
        return special ? *special : dynamic_cast<const View&>(*_viewTemplate);
    }

    ListCell& GetCellView(RecyclingList& list, int dataIndex) override
    {
        const DataModel model = _models.at(dataIndex);
        View& view = list.TakeCell(TemplateOf(dataIndex));
        view.SetData(model);
        view.OnClicked()
            .Subscribe([this](const ClickModel& click) { _clicked.Execute(click); })
            .AddTo(view.Disposables());
        return view;
    }

    void OnSnapped(ListCell& cell) override { _snapped.Execute(static_cast<View&>(cell).InputParams()); }

    std::function<Ref<const View>(const DataModel&)> _templateFor;
    std::vector<DataModel> _models;
    ReactiveCommand<ClickModel> _clicked;
    ReactiveCommand<DataModel> _snapped;
};
}
