#pragma once

#include "Engine/Base/RecordDesc.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Game
{
/// The entry of one saved value in the preferences: Base64 of an object stream.
class SavedEntry
{
public:
    /// Throws `std::invalid_argument` for an empty key.
    SavedEntry(std::string preferenceKey, const ValueType& type);

    /// Reads the entry into `value`, or writes `value` if there is none. An entry that cannot be read is logged and
    /// stays as it is, and so does `value`.
    void LoadFromPrefs(void* value) const;
    void SaveToPrefs(const void* value) const;

private:
    std::string _preferenceKey;
    const ValueType& _type;
};

/// One value that is kept between runs: a bool, number, enumeration or text, or a described record of those.
template <class T>
class SavableValue final
{
public:
    explicit SavableValue(std::string preferenceKey, T defaultValue = T())
        : _entry(std::move(preferenceKey), TypeOf<T>), _value(defaultValue), _prevValue(std::move(defaultValue))
    {
        _entry.LoadFromPrefs(&_value);
    }

    const T& Value() const { return _value; }
    /// What the last assignment replaced; before the first, the default.
    const T& PrevValue() const { return _prevValue; }
    Observable<ValuePair<T>> Changed() const { return _changed; }

    /// Saves and notifies, also if the value is the same.
    void SetValue(T value)
    {
        _prevValue = std::exchange(_value, std::move(value));
        _entry.SaveToPrefs(&_value);
        _changed.Execute({_prevValue, _value});
    }

private:
    SavedEntry _entry;
    T _value;
    T _prevValue;
    ReactiveCommand<ValuePair<T>> _changed;
};
}
