#pragma once

#include "Client/UI/Lists/StackedViews.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
class Label;
}

namespace Game
{
class TweenAnimation;

struct ChatItemViewParams
{
    /// Marked up.
    std::string Text;
    /// Seconds.
    float VisibleDuration = 0;
};

/// One entry of the chat line. It has a fixed size and cuts a text that is too long; the chat window has all of it.
class ChatItemView final : public StackedCellView<ChatItemViewParams>
{
    GAME_COMPONENT(ChatItemView, ChatItemViewParams)

    float CellSize() const override;
    Observable<> Faded() const override { return _faded; }
    void Appear() override;
    void Fade() override;

private:
    void Init() override;

    Ref<Label> _label;
    Ref<TweenAnimation> _appearTween;
    /// May be none.
    Ref<TweenAnimation> _fadeTween;

    ReactiveCommand<> _faded;
};
}
