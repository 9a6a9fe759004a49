#pragma once

#include "Client/UI/Windows/TypedWindow.h"
#include "Shared/Link/ClientError.h"

namespace Game
{
struct ConnectedToServerWindowParams
{
    ClientError Error{ClientErrorType::Unknown};
};

/// Explains a failure of a server link, as a window of the window manager. Its one button only closes it and tells;
/// who has opened it does what the caption says. The start-up, which has no manager yet, uses the `AuthStatusWindow`.
class ConnectedToServerWindow final : public TypedWindow<ConnectedToServerWindow, ConnectedToServerWindowParams>
{
    OBJECT_TYPE(ConnectedToServerWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    WindowLayer Layer() const override { return WindowLayer::Disconnect; }
    bool IsFullScreen() const override { return false; }

    Observable<> OnButtonClicked() const { return ForThisShowing<Unit>(_mainButton->Clicked()); }

private:
    void Init() override;

    Ref<Label> _title;
    Ref<Label> _description;
    Ref<Label> _buttonText;
    Ref<Button> _mainButton;
};
}
