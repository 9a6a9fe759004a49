// What brings the gallery's page "Widgets" to life. Only its templates name these classes.

#include "Client/ClientComponent.h"
#include "Client/UI/Buttons/PressableButton.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Lists/CustomScrollView.h"
#include "Client/UI/Lists/SelectableItemSlotViewBase.h"
#include "Client/UI/Lists/StackedViews.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Rewards/CoinsFlyImageEffectWindow.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Client/UI/Timers/Timer.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Client/UI/Widgets/CounterUi.h"
#include "Client/UI/Widgets/PriceView.h"
#include "Client/UI/Widgets/TestLapTimeWidget.h"
#include "Client/UI/Widgets/UIVfxEffect.h"
#include "Client/UI/Widgets/ValueBarView.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Instantiate.h"
#include "WebContent/Content.h"

#include <numeric>

namespace Game
{
namespace
{
// Both bars on this page use it as their maximum, so a value here is also a percentage.
constexpr float FullBar = 100;

class GalleryValues final : public ClientComponent
{
    OBJECT_TYPE(GalleryValues)

private:
    // Shown times: 1 minute 35 seconds for the mission, 2 days 5 hours for the event, 1 minute
    // 5.437 seconds for the lap.
    static constexpr double MissionSeconds = 95;
    static constexpr double EventSeconds = 53 * 60 * 60;
    static constexpr float LapSeconds = 65.437f;
    static constexpr float DamageSeconds = 2;

    void OnStarted() override
    {
        StartMission();
        _rideTime->SetTimer(EventSeconds);
        // The timer gets a function rather than a number, and the time left follows from the clock
        // at each call: 190800 seconds at 0, 190790 ten seconds later.
        _eventTimer->Init({[] { return EventSeconds - Time::Now(); }}).AddTo(Disposables());
        _laps->SetBestLapTime(LapSeconds);
        _price->Init({}).AddTo(Disposables());
        _price->Refresh({{"soft", 12500}, {"hard", 40}});
        _bar->SetMaxValue(FullBar);
        _bar->SetValue(FullBar);
        // Halves the bar until a quarter is left, then fills it again. The first step comes at
        // once, so the values run 50, 25, 100, 50 and so on; at 25 the comparison fails, as 25 is
        // not greater than 25.
        Streams::Interval(DamageSeconds)
            .StartWith()
            .Subscribe([this] { _bar->SetValue(_bar->Value() > FullBar / 4 ? _bar->Value() / 2 : FullBar, true); })
            .AddTo(Disposables());
    }

    // Wraps at the best lap's time, so the running lap starts again from zero just when it would
    // become slower than the best.
    void OnFrame() override { _laps->SetCurrentTime(Math::Repeat(static_cast<float>(Time::Now()), LapSeconds)); }

    // Calls itself when the countdown reports, so that the timer never stays at zero while the
    // page is open.
    void StartMission()
    {
        _countdown->SetCountdown(MissionSeconds).Subscribe([this] { StartMission(); }).AddTo(Disposables());
    }

    Ref<Timer> _countdown;
    Ref<Timer> _rideTime;
    Ref<DataRelatedTimer> _eventTimer;
    Ref<TestLapTimeWidget> _laps;
    Ref<ValueBarView> _bar;
    Ref<PriceView> _price;
};
DESCRIBE_TYPE(GalleryValues, Component, FIELD(_countdown), FIELD(_rideTime), FIELD(_eventTimer), FIELD(_laps),
              FIELD(_bar), FIELD(_price));

// One currency's icon and counter. GalleryRewards finds it by its money code, gives its icon as
// the goal of the flying coins and calls Earn on it.
class GalleryPurse final : public ClientComponent
{
    OBJECT_TYPE(GalleryPurse)

    const std::string& MoneyCode() const { return _moneyCode; }
    Ref<Transform> Icon() const { return &_icon->GetTransform(); }

    /// Counts up as the icon that has just set off arrives.
    void Earn()
    {
        constexpr int Reward = 250;
        constexpr float FlightSeconds = 0.75f;
        constexpr float CountSeconds = 0.4f;
        // The count waits for the flight and then takes 0.4 seconds. The cheer below waits for the
        // same 0.75 seconds, so both begin when the icon lands; change the flight time in one
        // place only.
        _counter->StartCount(_counter->Value(), _counter->Value() + Reward, CountSeconds, FlightSeconds);
        Streams::Timer(FlightSeconds).Subscribe([this] { RestartSafe(_cheer); }).AddTo(Disposables());
    }

private:
    void OnStarted() override { IconBinding::Show(*_icon, Client().Content->Money, _moneyCode).AddTo(Disposables()); }

    std::string _moneyCode;
    Ref<Image> _icon;
    Ref<CounterUi> _counter;
    Ref<TweenAnimation> _cheer;
};
DESCRIBE_TYPE(GalleryPurse, Component, FIELD(_moneyCode), FIELD(_icon), FIELD(_counter), FIELD(_cheer));

// Starts the coin effect and serves as its IMoneyViews: through that interface the window learns
// where each currency's icon is and reports which currency to show.
class GalleryRewards final : public ClientComponent, public IMoneyViews
{
    OBJECT_TYPE(GalleryRewards)

    void ShowCurrency(const std::string& moneyCode) override { PurseOf(moneyCode).Earn(); }
    Ref<Transform> GetTransformCurrency(const std::string& moneyCode) const override
    {
        return PurseOf(moneyCode).Icon();
    }

private:
    void OnStarted() override
    {
        _collect->Clicked().Subscribe([this] { Collect(); }).AddTo(Disposables());
    }

    void Collect()
    {
        // The codes come from the purses themselves, so each code the window receives has a purse
        // that PurseOf can find.
        CoinsFlyImageEffectWindowParams reward{.MoneyViews = this};
        for (const Ref<GalleryPurse>& purse : _purses)
            reward.MoneyCodes.push_back(purse->MoneyCode());
        Client().WindowManager->Show<CoinsFlyImageEffectWindow>(reward);
        _sparkles->Play();
    }

    GalleryPurse& PurseOf(const std::string& moneyCode) const
    {
        // The code must belong to one of the purses, as the result of the search is used without a
        // check. The first star opens the iterator, the second the Ref in it.
        return **std::ranges::find(_purses, moneyCode, [](const auto& purse) { return purse->MoneyCode(); });
    }

    Ref<Button> _collect;
    Ref<UIVfxEffect> _sparkles;
    std::vector<Ref<GalleryPurse>> _purses;
};
DESCRIBE_TYPE(GalleryRewards, Component, FIELD(_collect), FIELD(_sparkles), FIELD(_purses));

// The order matters: ShowNext steps through the values by adding one and uses them as indices into
// its phrases.
enum class OfferState
{
    Locked,
    ForSale,
    Owned,
};
DESCRIBE_ENUM(OfferState, Locked, ForSale, Owned)

class GalleryOfferRow final : public ClientComponent
{
    OBJECT_TYPE(GalleryOfferRow)

private:
    void OnStarted() override
    {
        // StartWith runs ShowNext once without a click, so the row opens as ForSale, one step
        // after the field's initial Locked.
        _button->Clicked().StartWith().Subscribe([this] { ShowNext(); }).AddTo(Disposables());
    }

    void ShowNext()
    {
        // Owned goes back to Locked, since adding one to it would leave the enum and the phrases.
        _state = _state == OfferState::Owned ? OfferState::Locked : OfferState(static_cast<int>(_state) + 1);
        _looks.Show(_state);
        constexpr const char* Phrases[] = {"gallery_look_locked", "gallery_look_forsale", "gallery_look_owned"};
        // The slot lets go of the former phrase's binding, so that only the newest one sets the
        // label.
        _phrase = Client().LocalizationSystem->Localize(_text, Phrases[static_cast<int>(_state)]);
    }

    Ref<Button> _button;
    Ref<Label> _text;
    StateLooks<OfferState> _looks;

    OfferState _state = OfferState::Locked;
    DisposableSlot _phrase;
};
DESCRIBE_TYPE(GalleryOfferRow, Component, FIELD(_button), FIELD(_text), FIELD(_looks));

/// Its record is the number of the message.
class GalleryMessage final : public StackedCellView<int>
{
    GAME_COMPONENT(GalleryMessage, int)

    float CellSize() const override { return UiRect::Of(*this).ExtraSize().Y; }
    // Tied to the animation that Fade starts, so whoever listens hears of it when the message has
    // finished fading, not when it begins.
    Observable<> Faded() const override { return _fade->OnStopped(); }
    void Appear() override { RestartSafe(_appear); }
    void Fade() override { RestartSafe(_fade); }

private:
    void Init() override
    {
        constexpr std::pair<const char*, const char*> Chat[] = {
            {"Mara", "gallery_chat_0"}, {"김민준", "gallery_chat_1"}, {"Nitro_Joe", "gallery_chat_2"}};
        constexpr float ShownSeconds = 4;
        // The record grows without end, so the remainder picks the line: message 4 shows entry 1,
        // as message 1 did.
        const auto& [rider, text] = Chat[InputParams() % std::size(Chat)];
        // A rider's name is shown as it is, while the text beside it is a key to look up.
        _rider->SetPlainText(rider);
        ClientComponent::Client().LocalizationSystem->Localize(_text, text).AddTo(Disposables());
        // Messages come every 1.3 seconds, so by this time alone three or four are up at once:
        // just before the first fades, those of 0, 1.3, 2.6 and 3.9 seconds.
        Streams::Timer(ShownSeconds).Subscribe([this] { Fade(); }).AddTo(Disposables());
    }

    Ref<Label> _rider;
    Ref<Label> _text;
    Ref<TweenAnimation> _appear;
    Ref<TweenAnimation> _fade;
};
DESCRIBE_TYPE(GalleryMessage, Component, FIELD(_rider), FIELD(_text), FIELD(_appear), FIELD(_fade));

// Drives a ring from a pressable pedal and feeds a stack of messages on a timer. The two share
// nothing but the page.
class GalleryButtons final : public ClientComponent
{
    OBJECT_TYPE(GalleryButtons)

private:
    void OnStarted() override
    {
        constexpr float MessageSeconds = 1.3f;
        _ring->SetMaxValue(FullBar);
        // The ring is full while the pedal is down and falls back to a quarter when it is let go,
        // so a release is visible too.
        _pedal->IsPressedReactive()
            .Subscribe([this](bool isPressed) { _ring->SetValue(isPressed ? FullBar : FullBar / 4, true); })
            .AddTo(Disposables());
        _stack->Init({_message, Client().TemplatePool}).AddTo(Disposables());
        Streams::Interval(MessageSeconds)
            .StartWith()
            .Subscribe([this] { _stack->Add(*_message, _messageCount++); })
            .AddTo(Disposables());
    }

    Ref<PressableButton> _pedal;
    Ref<ValueBarView> _ring;
    Ref<StackedViews> _stack;
    Ref<GalleryMessage> _message;
    int _messageCount = 0;
};
DESCRIBE_TYPE(GalleryButtons, Component, FIELD(_pedal), FIELD(_ring), FIELD(_stack), FIELD(_message));

class GalleryHourRow final : public GenericScrollerView<int, int>
{
    OBJECT_TYPE(GalleryHourRow)

    Observable<int> OnClicked() override
    {
        // Reads the hour at the click, not when the stream is made, so a row that has been given
        // another record reports what it shows now.
        return _button->Clicked().Map([this] { return InputParams(); });
    }

private:
    // Two digits for the hour and then a fixed ":00", so 7 reads "07:00".
    void Init() override { _label->SetText(Format("{0:00}:00", InputParams())); }

    Ref<Label> _label;
    Ref<Button> _button;
};
DESCRIBE_TYPE(GalleryHourRow, ListCell, FIELD(_label), FIELD(_button));

// One language's state, shared by its slot and by the subscriptions in AddSlot, which set its
// selected and current marks.
struct LanguageItem final : DtoBase
{
    std::string Code;
};

class GalleryLanguageSlot final : public SelectableItemSlotViewBase<LanguageItem>
{
    OBJECT_TYPE(GalleryLanguageSlot)

private:
    void Init() override
    {
        const std::string& code = Data()->Code;
        // Asks for the same key in the slot's own language rather than the current one. Without
        // such a text, the bare code stands in.
        _label->SetText(Client().LocalizationSystem->Translate("gallery_language", code).value_or(code));
    }

    Ref<Label> _label;
};
DESCRIBE_TYPE(GalleryLanguageSlot, SelectableItemSlot, FIELD(_label));

class GalleryLists final : public ClientComponent
{
    OBJECT_TYPE(GalleryLists)

private:
    void OnStarted() override
    {
        constexpr int HoursOfDay = 24;
        std::vector<int> hours(HoursOfDay);
        // Hours 0 to 23 in order, so that an hour is also its index in the list; SnapTo relies on
        // this here and in Pick.
        std::iota(hours.begin(), hours.end(), 0);
        _hours.Init(std::move(hours)).AddTo(Disposables());
        _hours.SnapTo(HoursOfDay / 2);
        // A click on a row and a scroll that comes to rest take the same path, so both end up in
        // the log.
        _hours.Clicked().Merge(_hours.Snapped()).Subscribe([this](int hour) { Pick(hour); }).AddTo(Disposables());
        for (const WebContent::Language* language : Client().LocalizationSystem->Languages())
            AddSlot(std::string(language->Code));
    }

    void Pick(int hour)
    {
        _hours.SnapTo(hour);
        // A copy of the template line for each pick, so the log grows. The scroll comes last, when
        // the new line is already in the content.
        Label& line = Instantiate(*_logLine, {.Parent = &_log->Content()->GetSceneObject()});
        Client().LocalizationSystem->Localize(&line, "gallery_picked", {hour}).AddTo(Disposables());
        _log->ScrollToBottom();
    }

    /// A click selects the language, and a second makes it the current one.
    void AddSlot(const std::string& code)
    {
        const auto item = std::make_shared<LanguageItem>();
        item->Code = code;
        GalleryLanguageSlot& slot = Instantiate(*_slot, {.Parent = _slots.Get()});
        slot.SetData(item);
        slot.OnClicked()
            .Subscribe([this, item] {
                // Asked before the selection changes. Setting it first would mark this item as
                // selected through the subscription below, and a single click would already change
                // the language.
                if (item->IsSelected().Value())
                    Client().LocalizationSystem->ChangeLanguage(item->Code);
                _selected.SetValue(item->Code);
            })
            .AddTo(slot.Disposables());
        // Each item listens to the one shared selection, so picking a language also takes the mark
        // from the one before.
        _selected.Subscribe([item](const std::string& selected) { item->SetSelected(selected == item->Code); })
            .AddTo(Disposables());
        // StartWith sets the mark for the language in use at the start; later changes move it,
        // wherever they are made.
        LocalizationSystem::LanguageChanged()
            .StartWith()
            .Subscribe([item] { item->SetCurrent(LocalizationSystem::Code() == item->Code); })
            .AddTo(Disposables());
    }

    Ref<SceneObject> _slots;
    Ref<GalleryLanguageSlot> _slot;
    GenericScroller<GalleryHourRow> _hours;
    Ref<CustomScrollView> _log;
    Ref<Label> _logLine;

    // Starts with the current language, so that its slot is the one selected at first.
    ReactiveProperty<std::string> _selected{LocalizationSystem::Code()};
};
DESCRIBE_TYPE(GalleryLists, Component, FIELD(_slots), FIELD(_slot), FIELD(_hours), FIELD(_log), FIELD(_logLine));
}
}
