#pragma once

#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/Tutorial/TutorialSystemParams.h"
#include "Client/Tutorial/Windows/TutorialHintWindow.h"
#include "Client/Tutorial/Windows/TutorialUIPointerWindow.h"
#include "Client/UI/Windows/IWindowManager.h"

namespace Game
{
class AcceptMissionWindow;
class IMapActivity;
class TutorialGate;
enum class MissionType;

/// What the steps and the hints of the tutorial are made of: waits, pointers, texts and guards. A step may be cut at
/// any wait, so whatever it changes comes as a handle that undoes the change.
class TutorialGuide final : public Object
{
public:
    explicit TutorialGuide(TutorialSystemParams world) : _world(std::move(world)) {}
    ~TutorialGuide() override { Dispose(); }
    /// Takes away all that is shown.
    void Dispose();

    const TutorialSystemParams& World() const { return _world; }
    const ClientServices& Client() const { return *_world.Client; }
    TutorialGate& Gate() const;

    // Reports

    /// The step's number stands in its name: "306_05_gasbtn".
    void SendTutorial(std::string_view step, bool isSkipped = false) const;
    /// The server keeps these for the player, so that they last from one game to the next.
    void AddSentAnalyticsTutorialStep(std::string_view step) const;
    bool HasSentAnalyticsTutorialStep(std::string_view step) const;

    /// Lets the other riders appear, if they are still kept away.
    void TryDropLockConnection() const;

    // Waits

    /// The window of exactly this class, if it is on top and has come to rest.
    template <class T>
    WindowLease<T> OpenWindow() const
    {
        return WindowLease<T>(FindOpenWindow(T::Desc.Name).template As<T>());
    }
    /// Ends when the window of exactly this class is on top and has come to rest.
    template <class T>
    Task<WindowLease<T>> WaitForWindowOpen() const;
    /// Ends when a mission of that type is offered.
    Task<> WaitForOffer(MissionType type) const;
    /// Ends when nothing covers the scene or blocks it.
    Task<> WaitForAllWindowClosed() const;
    /// Ends when the player is on a bike in the city, and the city has loaded.
    Task<> WaitForPlayerReady() const;
    bool IsPlayerReady() const;
    bool IsGarageOpen() const;
    bool IsMenuShown() const;
    bool IsAnyMissionActive() const;

    // Pointers. There is one at a time.

    WindowLease<TutorialUIPointerWindow> ShowUIPointer(TutorialUIPointerWindowParams pointer);
    void HideUIPointer();
    /// Subscribing shows the pointer, and ending the subscription takes it away.
    Observable<> Pointing(TutorialUIPointerWindowParams pointer);
    /// Points at a control of the riding display whenever the player could use it.
    [[nodiscard]] Disposable PointAtControl(const TutorialTarget& control, bool leavesOnlyThat = false);

    /// Points at a button of the window, and lets the player press nothing else. Then it reports the step and presses
    /// the button. False, in the next frame, if the window or the button has gone before. No target is passed over.
    /// What the lesson is about stays lit: the panel of a dialog, or the `subject` that is given.
    Task<bool> GuidedPress(WindowLease<> window, TutorialTarget target, const char* step, TutorialTarget subject = {},
                           Sides arrowSide = Sides::Top);
    /// Has the player accept the next mission of that type, until `hasBegun` says so. The bike stands still meanwhile.
    /// An offer of another type, such as a campaign's, may be declined.
    Task<> GuidedAccept(MissionType type, std::function<bool()> hasBegun, const char* step);

    // Texts. `keys` are buttons of "settings/Input", whose keys the phrase names.

    /// Shows it until the handle ends, or another such text takes its place.
    [[nodiscard]] Disposable ShowHintView(std::string message, std::vector<std::string_view> keys = {});
    /// Ends when the text has gone by itself. Several such texts wait for each other.
    Task<> ShowHintWindowAutoClose(std::string message, std::vector<std::string_view> keys = {});

    // Guards

    /// The arrow leads there whenever it leads nowhere else, or the player has reached what they picked on the map.
    [[nodiscard]] Disposable ShowGPSArrow(std::string code, Vector3 position) const;
    /// Leads to the first garage that the player owns here, if there is one.
    [[nodiscard]] Disposable ShowGPSArrowToOwnGarage() const;
    /// The mark that the arrow leads to is drawn larger.
    [[nodiscard]] Disposable EnlargeGPSMark() const;
    /// An accepted mission does not begin meanwhile.
    [[nodiscard]] Disposable BlockTimeForMission() const;
    [[nodiscard]] Disposable BlockBike() const;

    // What the player would do by hand

    /// Puts the player at the point of the city that is kept for the tutorial.
    void SpawnInCity() const;
    void OpenGarage() const;
    Task<> FastBrake() const;
    /// A second time leads there no more.
    void TrackMission(const IMapActivity& mission) const;
    void TrackClosestDeliveryMission() const;

    // Watchers

    /// Points at the close button of that window whenever it is on top.
    template <class T>
    [[nodiscard]] Disposable BindWindowExitButton()
    {
        return BindWindowExitButton(T::Desc.Name);
    }
    /// Points at the brake whenever the bike is in such an area.
    [[nodiscard]] Disposable BindStopButtonHint(StopAreaType area);
    /// Points at the stunt that the present check asks for, while the bike is in the air.
    [[nodiscard]] Disposable BindStuntCheckButtonWatcher();

private:
    /// None while the menu is open.
    Ref<Window> FindOpenWindow(std::string_view name) const;
    Task<> WaitForWindow(std::string_view name) const;
    bool IsAtTrackedPoint() const;
    WindowLease<AcceptMissionWindow> FindOffer(MissionType type) const;
    Disposable BindWindowExitButton(std::string_view name);

    TutorialSystemParams _world;
    WindowLease<TutorialUIPointerWindow> _pointer;
    /// Never fires. A stream without a source would end at once.
    ReactiveCommand<> _silence;
    /// The hint of the present step.
    WindowLease<TutorialHintWindow> _hintWindow;
    /// One that closes by itself.
    WindowLease<TutorialHintWindow> _ownHint;
    DisposableGroup _disposables;
};

template <class T>
Task<WindowLease<T>> TutorialGuide::WaitForWindowOpen() const
{
    co_await WaitForWindow(T::Desc.Name);
    co_return OpenWindow<T>();
}
}
