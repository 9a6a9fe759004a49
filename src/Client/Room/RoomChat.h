#pragma once

#include "Runtime/InitializableComponent.h"

namespace Engine
{
class CanvasGroup;
class InputField;
class Label;
}

namespace Game
{
class RealtimeClient;
class SyncChat;

struct RoomChatParams
{
    Ref<RealtimeClient> Client;
};

/// A corner of the screen for the room: who is there, the last lines of its chat, and a field that Enter opens. The
/// local player writes under the name that the others see. Make it from "templates/room/Chat".
class RoomChat final : public InitializableComponent<RoomChatParams>
{
    GAME_COMPONENT(RoomChat, RoomChatParams)

private:
    void Init() override;
    void OnLateFrame() override;
    SyncChat& Chat() const;
    void Say(const std::string& text);
    void ShowLines();
    void ShowStatus();

    Ref<Label> _status;
    Ref<Label> _lines;
    Ref<CanvasGroup> _linesFade;
    Ref<InputField> _field;
    int _shownLines = 6;
    /// Real seconds after the last line or keystroke between which the lines fade away.
    Vector2 _linesFadeAfter{12, 13};

    double _lastUseTime = 0;
};
}
