// The gallery's page "Windows" and the windows it opens. Only their templates name these classes.

#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/ClientComponent.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Windows/CityLoadingWindow.h"
#include "Engine/Base/Time.h"
#include "WebContent/Content.h"

namespace Game
{
namespace
{
// Used by the page's own button and by the offer's buy button.
void ShowNotice()
{
    GetNotificationWindow()->SmallWithIconNotifier("gallery_notice_title");
}

// What the opener hands to GalleryOfferWindow, which reads it through InputParams.
struct GalleryOffer
{
    std::string Seller;
    std::string MoneyCode;
    int Price = 0;
};

class GalleryOfferWindow final : public TypedWindow<GalleryOfferWindow, GalleryOffer>
{
    OBJECT_TYPE(GalleryOfferWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override
    {
        // Seller and price fill the placeholders of the text in this order, so each language may
        // place them where it likes.
        Localize(_message, "gallery_offer_message", {InputParams().Seller, InputParams().Price});
        IconBinding::Show(*_moneyIcon, Client().Content->Money, InputParams().MoneyCode).AddTo(Disposables());
        OnClick(_cancel, [this] { Close(); });
        // Nothing is bought: the button only shows a notice and closes the window.
        OnClick(_buy, [this] {
            ShowNotice();
            Close();
        });
    }

    Ref<Label> _message;
    Ref<Image> _moneyIcon;
    Ref<Button> _cancel;
    Ref<Button> _buy;
};
DESCRIBE_TYPE(GalleryOfferWindow, Window, FIELD(_message), FIELD(_moneyIcon), FIELD(_cancel), FIELD(_buy));

// A free function, so that the page and GalleryScreenWindow can use it as the same click handler.
// The values are samples.
void ShowOffer()
{
    Window::Client().WindowManager->Show<GalleryOfferWindow>(
        {.Seller = "Nitro_Joe", .MoneyCode = "soft", .Price = 12500});
}

// Leaves IsFullScreen to its base, unlike the offer window, and lets the offer be opened from
// within it.
class GalleryScreenWindow final : public TypedWindow<GalleryScreenWindow>
{
    OBJECT_TYPE(GalleryScreenWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override { OnClick(_offer, ShowOffer); }

    Ref<Button> _offer;
};
DESCRIBE_TYPE(GalleryScreenWindow, Window, FIELD(_offer));

/// A city that takes some seconds to load.
class GalleryCity final : public Component, public ISectorLoading, public IEnvironmentLoading
{
    OBJECT_TYPE(GalleryCity)

    void SortSectors(Vector3) override {}
    // Any call starts the loading over, whatever sector or priority it names.
    void SetLoadingPriority(int, float) override { _progress.SetValue(0); }
    // Matching exactly 1 works because OnFrame clamps the progress, so the last step lands on 1
    // rather than a little past it.
    Observable<Unit> Loaded() override { return _progress.When(1).AsUnit(); }
    const ReadOnlyProperty<float>& LoadProgress() const override { return _progress; }

    // As an environment the city is ready from the start, so the stream beside it has nothing to
    // report. Only the sectors' side takes time.
    bool IsLoaded() const override { return true; }
    Observable<Unit> Loaded() const override { return {}; }

private:
    void OnFrame() override
    {
        constexpr float LoadingSeconds = 3;
        // Adds the frame's share of three seconds: at 60 frames a second, 1/180 each, so 180
        // frames fill it. It also runs when nobody waits, and then rests at 1 until
        // SetLoadingPriority sets it back.
        _progress.SetValue(Math::Clamp01(_progress.Value() + Time::Delta() / LoadingSeconds));
    }

    ReactiveProperty<float> _progress;
};
DESCRIBE_TYPE(GalleryCity, Component);

class WindowsPage final : public ClientComponent
{
    OBJECT_TYPE(WindowsPage)

private:
    void OnStarted() override
    {
        const Ref<IWindowManager> windows = Client().WindowManager;
        _dialog->Clicked().Subscribe(ShowOffer).AddTo(Disposables());
        _screen->Clicked().Subscribe([=] { windows->Show<GalleryScreenWindow>(); }).AddTo(Disposables());
        _notice->Clicked().Subscribe(ShowNotice).AddTo(Disposables());
        // The one city stands for both the sectors and the environment that the window is given.
        _loading->Clicked()
            .Subscribe([=, this] { windows->Show<CityLoadingWindow>({_city, &GetTransform(), _city}); })
            .AddTo(Disposables());
        _status->Clicked().Subscribe([this] { ShowStatus(); }).AddTo(Disposables());
        // It looks its texts up when it is shown; in the game the language cannot change below it.
        LocalizationSystem::LanguageChanged()
            .Filter([this] { return _statusWindow->IsShown(); })
            .Subscribe([this] { ShowStatus(); })
            .AddTo(Disposables());
    }

    void ShowStatus()
    {
        // Set before Show, which needs it for the texts. The result is used without a fallback, so
        // each key the window asks for must have a text.
        _statusWindow->SetLocalizer([](std::string_view key) { return *Client().LocalizationSystem->Translate(key); });
        // A made-up error with a sample detail, so the window can be seen without a real failure.
        ClientError error(ClientErrorType::CantAuthToNakamaServer);
        error.DetailedMessage = "502 Bad Gateway";
        _statusWindow->Show(error);
    }

    Ref<Button> _dialog;
    Ref<Button> _screen;
    Ref<Button> _notice;
    Ref<Button> _loading;
    Ref<Button> _status;
    Ref<GalleryCity> _city;
    // Part of the page and shown directly, not through the window manager, so the page itself must
    // show it again after a change of language.
    Ref<AuthStatusWindow> _statusWindow;
};
DESCRIBE_TYPE(WindowsPage, Component, FIELD(_dialog), FIELD(_screen), FIELD(_notice), FIELD(_loading), FIELD(_status),
              FIELD(_city), FIELD(_statusWindow));
}
}
