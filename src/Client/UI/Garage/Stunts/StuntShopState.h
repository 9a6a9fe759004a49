#pragma once

#include "Engine/Base/EnumDesc.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

#include <set>

namespace Game
{
class Content;
class UserStunts;
namespace WebContent
{
struct Stunts;
}

enum class StuntUIState
{
    CantBuy, ///< for sale, but the money is short
    CanBuy,
    Available, ///< owned, and on no button
    Equipped,  ///< on the selected button
    Occupied,  ///< on another
    Blocked,   ///< has no price, and is won elsewhere
};
DESCRIBE_ENUM(StuntUIState, CantBuy, CanBuy, Available, Equipped, Occupied, Blocked)

/// What is selected in one opening of the stunt shop, and what each stunt is to the player. All its views read it anew
/// at each change.
class StuntShopState
{
public:
    using Stunt = WebContent::Stunts;

    /// `targetStunts` are those of the check that has led here. It begins on the first button that has a stunt.
    StuntShopState(const Content& content, const UserStunts& own, std::vector<std::string> targetStunts);

    /// Those that are not hidden: equipped, owned, for likes, for hard money, for other money, not for sale. The order
    /// stays as it was at the opening.
    const std::vector<const Stunt*>& Stunts() const { return _stunts; }
    int SelectedButtonCode() const { return _selectedButtonCode; }
    /// Null only if there are no stunts.
    const Stunt* Selected() const { return _selected; }
    /// Fires when the player's stunts change, too.
    Observable<> OnChanged() const;

    StuntUIState GetState(const Stunt& stunt) const;
    /// The number of the button that has it, as the player counts them; 0 for none.
    int GetNumberSlot(const Stunt& stunt) const;
    bool IsTarget(const Stunt& stunt) const;
    /// A target is pointed at until it is on a button and has been clicked.
    bool IsHinted(const Stunt& stunt) const;
    /// Empty for a button without a stunt.
    std::string StuntOn(int buttonCode) const;
    /// There are as many as the player owns stunts.
    bool IsButtonAvailable(int buttonCode) const;

    void SelectButton(int buttonCode);
    void Select(const Stunt& stunt);
    void PublishChange() { _changed.Execute(); }

private:
    int SortKey(const Stunt& stunt, const Content& content) const;

    const UserStunts& _own;
    std::vector<std::string> _targetStunts;
    std::vector<const Stunt*> _stunts;
    std::set<const Stunt*> _clicked;
    int _selectedButtonCode = 0;
    const Stunt* _selected = nullptr;
    ReactiveCommand<> _changed;
};
}
