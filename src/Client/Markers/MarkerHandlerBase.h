#pragma once

#include "Client/Markers/MarkerSystem.h"
#include "Engine/Base/Records.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
/// `ModelType` is a described record of what the player has seen; `ParameterType` names one item.
template <class ModelType, class ParameterType>
class MarkerHandlerBase : public IMarkerHandler
{
public:
    /// The answers may have changed.
    Observable<> Changed() const { return _changed; }
    bool HasNotification(const ParameterType& item) const { return HasNotification(_model, item); }
    /// The player has looked at the item.
    void DropNotification(const ParameterType& item)
    {
        DropNotification(_model, item);
        _changed.Execute();
    }

    /// An entry that is missing or cannot be read gives an empty model.
    void Parse(const IMarkerStorage& storage) final
    {
        try
        {
            _model = Records::FromText<ModelType>(storage.GetString(_notificationKey).value_or("{}"));
        }
        catch (const JsonError&)
        {
            _model = {};
        }
        _listening = Causes().Subscribe([this] { _changed.Execute(); });
    }

    void Dump(IMarkerStorage& storage) final
    {
        storage.SetString(_notificationKey, Records::ToText(_model));
        _listening.Clear();
    }

protected:
    /// `notificationKey` is the handler's own key in the storage.
    explicit MarkerHandlerBase(std::string notificationKey) : _notificationKey(std::move(notificationKey)) {}

    /// All that can change an answer, besides the model.
    virtual Observable<> Causes() const = 0;
    virtual bool HasNotification(const ModelType& model, const ParameterType& item) const = 0;
    virtual void DropNotification(ModelType& model, const ParameterType& item) const = 0;

private:
    std::string _notificationKey;
    ModelType _model;
    ReactiveCommand<> _changed;
    DisposableSlot _listening;
};
}
