#pragma once

#include "Client/UI/Windows/WindowLease.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
/// Ends when the window has closed, with what its member `answer` holds then. Cancelling ends the showing.
template <class T, class Answer>
Task<std::optional<Answer>> AnswerOf(WindowLease<T> window, std::optional<Answer> T::* answer)
{
    DisposableGroup owner;
    window.AddTo(owner);
    co_await FirstValue(window.OnClosed());
    // None for a window that could not be shown.
    co_return window ? *window.Get().*answer : std::nullopt;
}
}
