/*
 * Shows a failure of the server link with a title, a message and one button whose caption depends
 * on the kind of failure. The button closes the window and does nothing else here.
 */
#include "Client/Loading/ConnectedToServerWindow.h"

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/Loading/CachedLocalization.h"

namespace Game
{
DESCRIBE_TYPE(ConnectedToServerWindow, Window, FIELD(_title), FIELD(_description), FIELD(_buttonText),
              FIELD(_mainButton));

namespace
{
const char* CaptionKeyOf(ClientErrorType type)
{
    using enum ClientErrorType;
    // Failures that another try may cure share the reconnect caption; kinds not listed get the
    // plain close caption.
    switch (type)
    {
    case NoInternet:
    case CantLoadContent:
    case CantParseContent:
    case CantAuthToNakamaServer:
    case NakamaSocketError:
    case NakamaStorageError:
    case NakamaTokenError:
    case NakamaReconnectionError:
    case TechWork: return "starterror_reconnect_btn";
    case AccountBan: return "starterror_newgame_btn";
    case WrongVersion: return "starterror_update_btn";
    default: return "starterror_close_btn";
    }
}
}

void ConnectedToServerWindow::Init()
{
    const ClientError& error = InputParams().Error;
    // The lookup is handed over as a function, so the title and message come from the cached
    // phrases and need no game data.
    const AuthStatusWindow::ShownTexts texts = AuthStatusWindow::TextsOf(error, CachedLocalization::Localize);
    _title->SetText(texts.Title);
    _description->SetPlainText(texts.Message);
    Localize(_buttonText, CaptionKeyOf(error.Type));
    OnClick(_mainButton, [this] { Close(); });
}
}
