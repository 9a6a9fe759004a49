#pragma once

// A list of equal rows, of which only those in view exist:
//
//     class HourRow : public GenericScrollerView<int, int> { OBJECT_TYPE(HourRow) ... };
//     class HourScroller : public GenericScroller<int, HourRow, int>
//     {
//         GAME_COMPONENT(HourScroller, ScrollerParams<int>)
//     };
//
//     DESCRIBE_TYPE(HourRow, ListCell, FIELD(_label));
//     DESCRIBE_TYPE(HourScroller, GenericScrollerBase);

#include "Client/ClientDependenciesAsset.h"
#include "Engine/Canvas/RecyclingList.h"
#include "Runtime/InitializableComponent.h"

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

template <class DataModel, class ClickModel>
class GenericScrollerView : public BoundListCell
{
public:
    void SetData(DataModel model)
    {
        _inputParams = std::move(model);
        Init();
    }
    const DataModel& InputParams() const { return _inputParams; }
    virtual Observable<ClickModel> OnClicked() = 0;

    void RefreshCellView() final { Refresh(); }
    void Dispose() final
    {
        BoundListCell::Dispose();
        Deinit();
    }

protected:
    /// Shows `InputParams()`.
    virtual void Init() = 0;
    virtual void Refresh() {}
    virtual void Deinit() {}

private:
    DataModel _inputParams{};
};

/// All of a `GenericScroller` that does not depend on its types.
class GenericScrollerBase : public InitializableComponentBase, public IListSource
{
    RECORD(GenericScrollerBase)

    static const ClientDependenciesAsset& Client() { return ClientDependenciesAsset::Instance(); }

    /// At once, and without a word to `Snapped`.
    void SnapTo(int dataIndex) { _scroller->SnapTo(dataIndex); }
    void ResetPosition() { _scroller->SetScrollPosition(0); }
    /// Has the rows in view run their `Refresh`. When the number of models changes, call `Init` again.
    void Refresh() { _scroller->RefreshCells(); }

protected:
    void Init() override;
    float GetCellViewSize(int dataIndex) override;
    virtual void OnSnapped(ListCell& cell) = 0;

    Ref<RecyclingList> _scroller;
    Ref<BoundListCell> _viewTemplate;

private:
    DisposableGroup _listEvents;
};

template <class DataModel>
struct ScrollerParams
{
    /// Shared with the owner.
    std::shared_ptr<const std::vector<DataModel>> Models;
};

template <class DataModel, class View, class ClickModel>
class GenericScroller : public WithParams<GenericScrollerBase, ScrollerParams<DataModel>>
{
public:
    Observable<ClickModel> Clicked() const { return _clicked; }
    /// The player let the list come to rest on this row.
    Observable<DataModel> Snapped() const { return _snapped; }

    std::vector<Ref<View>> GetActiveItems() const
    {
        std::vector<Ref<View>> views;
        for (const Ref<ListCell>& cell : this->_scroller->ActiveCells())
            views.push_back(cell.As<View>());
        return views;
    }

private:
    int GetNumberOfCells() override
    {
        const auto& models = this->InputParams().Models;
        return models ? static_cast<int>(models->size()) : 0;
    }

    ListCell& GetCellView(RecyclingList& list, int dataIndex) override
    {
        const DataModel& model = this->InputParams().Models->at(dataIndex);
        View& view = list.TakeCell(dynamic_cast<const View&>(*this->_viewTemplate));
        view.SetData(model);
        view.OnClicked()
            .Subscribe([this](const ClickModel& click) { _clicked.Execute(click); })
            .AddTo(view.Disposables());
        return view;
    }

    void OnSnapped(ListCell& cell) override { _snapped.Execute(static_cast<View&>(cell).InputParams()); }

    ReactiveCommand<ClickModel> _clicked;
    ReactiveCommand<DataModel> _snapped;
};
}
