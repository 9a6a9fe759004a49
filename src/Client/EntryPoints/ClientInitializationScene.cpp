/*
 * Takes the client from the loading screen to a realtime room, as one coroutine of labelled steps
 * run by the screen's scheduler. InitAsync fixes their order: sign-in gives the answer by which
 * content and the meta server are reached, these give the player's state, and adverts, windows,
 * bank and markers are built on that. Steps leave their results in Services, and PublishServices
 * hands out pointers to them, after which later steps may go through Client(). Some steps repeat
 * until they succeed; a missing link or world ends in an offer to restart.
 */
#include "Client/EntryPoints/ClientInitializationScene.h"

#include "Analytics/AppMetricaAnalytics.h"
#include "Analytics/FacebookAnalytics.h"
#include "Client/Adverts/AdvertSystemProxy.h"
#include "Client/Adverts/AppLovinAdvertSystem.h"
#include "Client/Adverts/DummyAdvertSystem.h"
#include "Client/Audio/AudioSystem.h"
#include "Client/AuthSystem/AuthStatusWindow.h"
#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/AuthSystem/ClientErrorHandler.h"
#include "Client/AuthSystem/EnvironmentData.h"
#include "Client/AuthSystem/LocalSignIn.h"
#include "Client/Bank/BankExchangeHandler.h"
#include "Client/Bank/PurchaseFlow.h"
#include "Client/Bank/RewardClaim.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryOffer.h"
#include "Client/Loading/LoadingScreen.h"
#include "Client/Loading/LoggedFailure.h"
#include "Client/Loading/RegionChoice.h"
#include "Client/Loading/TermsOfUseWindow.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Markers/MarkerSystem.h"
#include "Client/Scenes/GameRestarter.h"
#include "Client/Scenes/IDebugWindow.h"
#include "Client/Scenes/RaceTravel.h"
#include "Client/ServerTime/ServerTimeSystem.h"
#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Adverts/LocalAdvertProvider.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Windows/WindowManager.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/LogHistory.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "Engine/Device/DamagedFiles.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Net/Endpoint.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/DeviceIdProvider.h"
#include "MetaNetwork/KeptCalls.h"
#include "MetaNetwork/NakamaClient.h"
#include "MetaNetwork/NakamaServer.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Runtime/Build/BuildInfo.h"
#include "Runtime/Log.h"
#include "Runtime/Made.h"
#include "Runtime/TemplatePool.h"
#include "Shared/Link/RpcIdProvider.h"
#include "Shared/TutorialSteps.h"
#include "Shared/User/AskUntilAnswered.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/Parts/UserTutorial.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"
#include "WebContent/WebContentUpdater.h"

namespace Game
{
DESCRIBE_TYPE(ClientInitializationScene, Component, FIELD(_buildInfoSettings), FIELD(_environmentData),
              FIELD(_templatePool), FIELD(_windowPool), FIELD(_localizationSystem), FIELD(_audioSystem),
              FIELD(_realtimeClient), FIELD(_appMetricaAnalytics), FIELD(_serverTimeSystem));

namespace
{
constexpr std::string_view FirstLaunchKey = "IsFirstLaunch";

// Serves as the callback for validating both the content and the player's state. The first failed
// check throws, which abandons the whole attempt, so nothing invalid is stored in Services.
void ThrowUnlessValid(bool isValid, const std::optional<std::string>& error)
{
    if (!isValid)
        throw std::runtime_error(error.value_or("Validation failed."));
}

// Turns a raw reply into the result that a reward claim understands. No reply, or one in which
// RefusalIn finds nothing, gives a default result; an empty refusal means success; any other text
// means refused and is passed on as the error.
Task<RpcResult> OutcomeOf(Task<std::optional<std::string>> reply)
{
    const std::optional<std::string> text = co_await reply;
    const std::optional<std::string> refusal = text ? KeptCalls::RefusalIn(*text) : std::nullopt;
    if (!refusal)
        co_return RpcResult();
    co_return RpcResult{.Outcome = refusal->empty() ? RpcOutcome::Succeeded : RpcOutcome::Refused, .Error = *refusal};
}

/// The player has earned it in an earlier game, which was not answered.
Task<> TellOfEarlierPay(NakamaClient::ResumedCall call, Ref<LoadingScreen> screen)
{
    // Both parameters are taken by value, because this coroutine goes on long after the loop that
    // started it. If the screen is gone the condition stays false, so the claim is not shown over
    // a scene that is closing.
    const Task<> hasLoaded = WaitUntil([screen] { return screen && screen->CurrentStep() == LoadingStep::Loaded; });
    co_await hasLoaded;
    const std::shared_ptr<RewardClaim> claim = RewardClaim::Follow(RpcCall(OutcomeOf(call.Reply)), call.Thing);
    if (call.Thing == EndOfBikeDelivery(false))
        claim->KeepSilent();
}

/// A player who begins anew because files were damaged shall know why, and where they are; and one who goes on with a
/// spare copy, that it may be some seconds old.
Task<> TellOfDamagedFiles(const User& user, AuthStatusWindow& window)
{
    // Not among the preferences, which may be damaged too.
    const std::string listPath = Paths::UserData() + "/damaged-files-told";
    // The file holds the names told of last time, one to a line. A missing file reads as empty, so
    // a player without damaged files leaves at the comparison below and nothing is written.
    const std::string known = Files::Read(listPath).value_or("");
    const std::vector<std::string> damaged = DamagedFiles::Names();
    const std::string list = Text::Join(damaged, "\n");
    if (list == known)
        co_return;
    // No hard tutorial step done is taken as a player without progress. For such a player any
    // newly damaged file counts as lost progress; for others only names that begin with
    // "realm.sqlite" do.
    const bool beginsAnew = user.Tutorial().HardSteps().Count() == 0;
    // Who has lost nothing but the preferences misses no progress.
    const auto isLostProgress = [&](const std::string& name) {
        return known.find(name) == known.npos && (beginsAnew || name.starts_with("realm.sqlite"));
    };
    // Earlier versions kept only their number.
    const bool wereTold = known.empty() && std::ssize(damaged) == Preferences::GetInt("DamagedFileCount");
    // With no list on disk, two damaged files and a saved count of 2, the player counts as told:
    // no window opens, but the list is still written below, so from then on names are compared
    // instead of numbers.
    if (!wereTold && std::ranges::any_of(damaged, isLostProgress))
    {
        const char* const text = beginsAnew ? "starterror_progresslost" : "starterror_sparecopy";
        const Task<> told = window.Show({ClientErrorCategory::Warning, ClientErrorType::None, text});
        co_await told;
    }
    // Written only once the window has been closed. If the game ends while it is open, the old
    // list remains and the next start tells the player again.
    LogSink::Guard([&] { Files::Write(listPath, list); });
}

/// Whoever is riding by now is not taken back behind the screen.
void ShowConnecting(LoadingScreen& screen)
{
    if (screen.CurrentStep() != LoadingStep::Loaded)
        screen.SetCurrentStep(LoadingStep::ConnectingToRealtimeServer);
}
}

/// What one attempt at loading the player's state makes.
struct ClientInitializationScene::Player
{
    // The session is dereferenced here, so the link must be signed in before a Player is made;
    // LoadUser waits for that.
    Player(NakamaClient& link, const Content& content, const IServerTimeSystem& serverTime)
        : Front(link, RpcIds), State(link.Session()->UserId, Front, content, &AdvertProxy, serverTime)
    {
    }

    // The order of these members matters, as they are built from top to bottom: Front takes
    // RpcIds, and State takes Front and the address of AdvertProxy. The proxy gets its target only
    // later, in InitAdvertSystem, because the advert system itself may need State.
    RpcIdProvider RpcIds;
    UserDiffHandler Front;
    AdvertSystemProxy AdvertProxy;
    User State;
};

/// Each is made by its step, and may lean on those above it.
struct ClientInitializationScene::Services
{
    // Members are destroyed from the last to the first, so what is made from others, such as
    // Purchases from Bank and Me, goes before them. Keep a new member below everything it refers
    // to.
    Made<AuthClient> Auth;
    AuthResponse AuthAnswer;
    Made<WebContentUpdater> Updater;
    std::unique_ptr<Content> GameData;
    Made<NakamaClient> Link;
    Made<ClientErrorHandler> ErrorHandler;
    std::unique_ptr<Player> Me;
    std::unique_ptr<IAdvertSystem> Adverts;
    Made<WindowManager> Windows;
    Made<MarkerSystem> Markers;
    Made<LocalDataStorage> LocalData;
    Made<BankExchangeHandler> Bank;
    Made<PurchaseFlow> Purchases;
    TutorialGate Tutorial;
    Made<RaceTravel> Travel;
    // Empty until GetRealtimeRegionConfig has chosen one. If that step fails it stays empty, and
    // InitAsync then skips the connection unless a local game server is set.
    std::optional<RegionChoice::Region> Region;
    // Set after the wait in LoadWorldScenes, so it stays false if loading throws; InitAsync reads
    // it to choose between connecting and offering a restart.
    bool HasWorld = false;
};

// Constructor and destructor are defined here because Services and Player are complete types only
// in this file, and the unique_ptr that holds Services needs the complete type to delete it.
ClientInitializationScene::ClientInitializationScene() = default;
ClientInitializationScene::~ClientInitializationScene() = default;

// Services must exist before the sequence starts, as its steps write into it. The task is kept in
// a member so that Dispose can stop it halfway.
void ClientInitializationScene::Init()
{
    _services = std::make_unique<Services>();
    _sequence = InitOrOfferRestart();
}

void ClientInitializationScene::Dispose()
{
    // First, or the calls that fail as the link closes would let it run on.
    _sequence.Clear();
    ClientInitializableComponent::Dispose();
    // The published set holds raw pointers into Services, so it is emptied here, before the
    // destructor or another Init frees what they point to.
    ClientDependenciesAsset::Instance().Clear();
}

void ClientInitializationScene::OnApplicationQuitting()
{
    _appMetricaAnalytics->SendTechnical("99_tech_application_quit");
}

/// What fails before anything can report it would leave the loading screen for good.
Task<> ClientInitializationScene::InitOrOfferRestart()
{
    try
    {
        const Task<> steps = InitAsync();
        co_await steps;
        co_return;
    }
    catch (const std::exception& error)
    {
        Log::Error(error.what());
    }
    // Stands outside the handler because C++ allows no co_await within a catch block. A sequence
    // that ran to its end has already returned above, so only a failure gets here.
    co_await OfferRestart(ClientErrorType::CantLoadContent);
}

/// The labels are the names under which times and failures are reported, so they stay as they are; what a step does
/// today is told by its function.
Task<> ClientInitializationScene::InitAsync()
{
    using enum ClientErrorType;
    co_await Run("!!! 2.1. VarnholtBuildInfo Initialization.", &Self::LoadBuildInfo);
    Run("!!! 2.2. Build Info load.", &Self::InitAnalytics);
    co_await Run("!!! 2.3. Auth.", &Self::Authorize);
    co_await RunUntilDone("!!! 2.4. Update, Deserialize and Validate Content.", &Self::LoadContent, CantParseContent);
    co_await Run("!!! 2.6. Connect to Nakama.", &Self::ConnectNakama);
    // A failed sign-in does not lead here: ConnectNakama makes the link before it authenticates,
    // so the link is missing only if something failed earlier. A link without a session goes on to
    // LoadUser, which waits for one.
    if (!_services->Link)
    {
        co_await OfferRestart(ClientErrorType::CantAuthToNakamaServer);
        co_return;
    }
    co_await RunUntilDone("!!! 2.7.  User initialization and validation.", &Self::LoadUser, NakamaStorageError);
    co_await Run("!!! 2.8. Advert System Initialized.", &Self::InitAdvertSystem);
    co_await RunUntilDone(
        "!!! 2.9.1. WindowManager, Market System and Local Data Storage inits. Inject User and Error subscription.",
        &Self::InitLocalServices, NakamaStorageError);
    co_await RunUntilDone("!!! 2.9.2. Server Time Sync.", &Self::SyncServerTime, NakamaReconnectionError);
    Run("!!! 2.10. Bank System Initialized.", &Self::InitBank);
    Run("!!! 2.11. Client Initialized.", &Self::PublishServices);
    Run("!!! 2.12. World Start Loading.", &Self::StartWorldLoading); // alongside the next steps
    Run("!!! 2.13. World Finish Loading.", &Self::InitLocalization);
    co_await Run("!!! 2.14. Get Realtime Region Config.", &Self::GetRealtimeRegionConfig);
    Run("!!! 2.15. Get Event Cycle Data.", &Self::GetEventCycleData);
    Run("!!! 2.17. Subscribe to realtimeClient.Ready.", &Self::ReportRealtimeReady);
    co_await Run("!!! 2.18. Scene Initialize.", &Self::LoadWorldScenes);
    // A local game server takes precedence over a region. With neither, the sequence ends here,
    // with the world loaded and no realtime connection.
    if (!_services->HasWorld)
        co_await OfferRestart(ClientErrorType::CantLoadContent);
    else if (_environmentData->LocalGameServer)
        co_await ConnectToLocalGameServer();
    else if (_services->Region)
        co_await ConnectToGame();
}

// The step's return type picks the overload: a void step such as InitBank comes here, one that
// returns a Task goes to the next. The step is bound to a plain this, so it must not run once the
// scene is gone.
void ClientInitializationScene::Run(const char* label, void (Self::*step)())
{
    Screen().LoadScheduler().Run(label, std::bind_front(step, this));
}

Task<> ClientInitializationScene::Run(const char* label, Task<> (Self::*step)())
{
    return Screen().LoadScheduler().RunAsync(label, std::bind_front(step, this));
}

// A step passed here may run several times, so an attempt that fails must leave nothing that
// disturbs the next. LoadUser, for example, builds its Player in a local and stores it only when
// it has been validated.
Task<> ClientInitializationScene::RunUntilDone(const char* label, Task<> (Self::*step)(), ClientErrorType whileFailing)
{
    const auto tellPlayer = [this, whileFailing](std::string reason) {
        return StatusWindow().Show(ClientError(whileFailing, std::move(reason)));
    };
    return Screen().LoadScheduler().RunAsync(label, std::bind_front(step, this), LoadScheduler::RetryForever,
                                             tellPlayer);
}

Task<> ClientInitializationScene::OfferRestart(ClientErrorType type)
{
    // The scheduler's first failure is shown as the detail, since later ones are often only its
    // consequences: without an answer from sign-in, for instance, the steps that follow fail as
    // well.
    return StatusWindow().Show(ClientError(type, Screen().LoadScheduler().FirstFailure()),
                               [this] { InputParams().GameRestarter->RestartGame(false); });
}

Task<> ClientInitializationScene::LoadBuildInfo()
{
    Device::Notifications().CancelAll();
    return VarnholtBuildInfo::Init();
}

void ClientInitializationScene::InitAnalytics()
{
    // A missing key reads as 1, so a fresh installation counts as a first start; afterwards 0 is
    // stored and the method returns early.
    const bool isFirstStart = Preferences::GetInt(FirstLaunchKey, 1) == 1;
    FacebookAnalytics::Activate(Device::SocialNetwork()).AddTo(Disposables());
    _appMetricaAnalytics->Init({.IsFirstStart = isFirstStart}).AddTo(Disposables());
    Screen().LoadScheduler().SetAnalytics(_appMetricaAnalytics);
    if (!isFirstStart)
        return;
    Preferences::SetInt(FirstLaunchKey, 0);
    // Saved at once instead of waiting for the periodic save, or a crash in the next seconds would
    // make the following start count as a first one too.
    Preferences::Save();
    _appMetricaAnalytics->SendTechData();
}

Task<> ClientInitializationScene::Authorize()
{
    // Subscribed before the first request, so that errors shown during sign-in are reported as
    // well.
    ReportStatusWindow();
    Screen().SetCurrentStep(LoadingStep::Authorization);
    const std::vector<std::string> urls = co_await GetAuthUrls();
    // Needs the build number, so LoadBuildInfo has to have finished.
    _services->Auth.Make(urls, VarnholtBuildInfo::Instance()->BuildNumber, &StatusWindow());
    _services->AuthAnswer = co_await _services->Auth->AuthUntilSuccess();
    _appMetricaAnalytics->SendTechnical("03_tech_authSuccess");
}

Task<std::vector<std::string>> ClientInitializationScene::GetAuthUrls()
{
    // Runs only when no address is configured. The address of the local realm is added to the
    // settings, so a later call with the same settings finds it there and does not start the realm
    // again.
    while (_buildInfoSettings->AuthUrls.empty())
    {
        // What keeps the game's own realm from starting is its file.
        ClientError error(ClientErrorType::NakamaStorageError);
        try
        {
            _buildInfoSettings->AuthUrls.push_back(_buildInfoSettings->StartLocalRealm());
            break;
        }
        catch (const std::exception& refusal)
        {
            error.DetailedMessage = refusal.what();
        }
        // Waits here, outside the handler, until the window is done; then the loop tries to start
        // the realm once more.
        co_await StatusWindow().Show(error);
    }
    co_return _buildInfoSettings->AuthUrls;
}

Task<> ClientInitializationScene::LoadContent()
{
    Screen().SetCurrentStep(LoadingStep::UpdatingContent);
    const AuthResponse& answer = _services->AuthAnswer;
    WebContentUpdater& updater = _services->Updater.Make(answer.ContentUrl, answer.ContentHash, answer.CheckUpdate);
    // Belongs to this attempt and not to the scene: the group goes when the coroutine ends,
    // whether it returns or throws.
    DisposableGroup milestones;
    SendTechnicalOn(updater.RemoteConfigDownloaded(), "04_tech_DownloadRemoteConfigSuccess").AddTo(milestones);
    SendTechnicalOn(updater.ContentDownloaded(), "05_tech_contentDownloadSuccess").AddTo(milestones);

    const WebContentUpdater::Progress progress = Screen().StepProgress();
    std::optional<ContentSources> sources;
    while (true)
    {
        // UpdateContent tells of a failure only by an empty result, so the reason is looked for in
        // the log. Remembering the count first limits the search to this attempt: with 120 lines
        // before it, an error among those 120 belongs to something earlier and is not shown.
        const int linesBefore = LogHistory::LineCount();
        sources = co_await updater.UpdateContent(answer.CheckUpdate, progress);
        if (sources)
            break;
        const ClientError error(ClientErrorType::CantParseContent, FirstLoggedError(linesBefore));
        co_await StatusWindow().Show(error);
    }
    _appMetricaAnalytics->SendTechnical("04_tech_updateContentSuccess");

    Screen().SetCurrentStep(LoadingStep::ParsingContent);
    // Built in a local and moved into Services only after validation. If parsing or a check
    // throws, GameData keeps what it had and the step can run again.
    auto content = std::make_unique<Content>();
    co_await content->DeserializeFromBinary(*sources);
    _appMetricaAnalytics->SendTechnical("06_tech_parseContentSuccess");

    Screen().SetCurrentStep(LoadingStep::ValidateContent);
    content->Validate(ThrowUnlessValid);
    _services->GameData = std::move(content);
    _appMetricaAnalytics->SendTechnical("06_1_tech_validateContentSuccess");
}

Task<> ClientInitializationScene::ConnectNakama()
{
    Screen().SetCurrentStep(LoadingStep::ConnectingToMetaServer);
    const AuthResponse& answer = _services->AuthAnswer;
    NakamaClient& link = _services->Link.Make(_environmentData->MetaLink, DeviceIdProvider().DeviceId,
                                              std::make_unique<NakamaServer>(answer.MetaServerIP, answer.ServerKey));
    Disposable::Of(&link).AddTo(Disposables());
    // Made before the sign-in below, along with its subscriptions, so that errors of the very
    // first attempt are already handled and reported.
    _services->ErrorHandler.Make(link, StatusWindow(), BuildInfoSettings::LoadInstance()->ShowsEveryError);
    _services->ErrorHandler->RestartRequested()
        .Subscribe([this] { InputParams().GameRestarter->RestartGame(false); })
        .AddTo(Disposables());
    ReportLinkErrors();

    // An empty session is no failure of this step: it ends normally, and only the milestone for
    // analytics is left out.
    const std::optional<MetaSession> session = co_await link.TryAuthenticateAndWaitUntilSocketIsReady();
    if (session)
        _appMetricaAnalytics->SendTechnical("07_tech_NakamaAuthSuccess");
}

Task<> ClientInitializationScene::LoadUser()
{
    // After a failed sign-in it is the error handler that tries again.
    NakamaClient& link = *_services->Link;
    // There is no time limit: the step stays here until a session appears. The reference to the
    // link remains good meanwhile, as Services owns the link.
    const Task<> signedIn = WaitUntil([&link] { return link.Session().has_value(); });
    co_await signedIn;
    const MetaSession session = *link.Session();
    Screen().SetUserId(session.UserId);
    Device::CrashReporter().SetUserId(session.UserId);

    auto me = std::make_unique<Player>(link, *_services->GameData, *_serverTimeSystem);
    co_await me->State.Initialize();
    me->State.ProfileSettings().InitAfterServerLogic(session.Username);
    Screen().SetCurrentStep(LoadingStep::ValidateUserProfile);
    me->State.Validate(ThrowUnlessValid);
    _appMetricaAnalytics->SetUser(me->State, *_services->GameData);
    // Stored before the player is told of damaged files, since the window may stay open for long;
    // the state is complete and validated by now.
    _services->Me = std::move(me);
    const Task<> told = TellOfDamagedFiles(_services->Me->State, StatusWindow());
    co_await told;
}

Task<> ClientInitializationScene::InitAdvertSystem()
{
    Player& me = *_services->Me;
    // Both kinds are used through the same interface below, so skipping adverts changes nothing in
    // the order of consent, loading and connecting the proxy.
    if (_environmentData->SkipsAdverts)
        _services->Adverts = std::make_unique<DummyAdvertSystem>(me.Front);
    else
        _services->Adverts = std::make_unique<AppLovinAdvertSystem>(Device::Adverts(), me.State, *_services->GameData,
                                                                    me.Front, _appMetricaAnalytics, _realtimeClient);

    IAdvertSystem& adverts = *_services->Adverts;
    const ConsentState consent = co_await adverts.Init();
    // Every state but DoesNotApply goes through the terms window, and the step waits there.
    // Consent is set before LoadAdvert, so no advert is requested ahead of the answer.
    if (consent != ConsentState::DoesNotApply)
    {
        const Task<> accepted = TermsOfUseWindow::Ask(LegalLinks::Of(*_services->GameData, _services->AuthAnswer));
        co_await accepted;
        adverts.SetConsentState(true);
    }
    adverts.LoadAdvert().AddTo(Disposables());
    // Comes last: the player's state has held the proxy since it was built, and reaches the real
    // system through it only from here on.
    me.AdvertProxy.SetTarget(&adverts);
}

Task<> ClientInitializationScene::InitLocalServices()
{
    // First, as it alone can fail: an attempt that does leaves nothing behind.
    _services->LocalData.Make();

    // The lambdas below capture me, which is a reference, and so refer to the Player itself rather
    // than to a local of this function. The Player stays at its address for as long as Services
    // holds it.
    Player& me = *_services->Me;
    _services->LocalData->Settings.ReportChangesTo(_appMetricaAnalytics, me.State.Notifications());
    me.Front.InjectUser(me.State);
    // RpcIds was built before the user it depends on, so it learns only now where to find the last
    // confirmed id. The link in turn asks RpcIds for the current one, which closes the circle
    // between the three.
    me.RpcIds.InjectUser([&me] { return me.State.ConfirmedRpcId(); });
    _services->Link->InjectRpcIdProvider([&me] { return me.RpcIds.GetCurrentRpcId(); });
    me.Front.ErrorOccured()
        .Subscribe([this](const ClientError& error) { _services->ErrorHandler->Handle(error); })
        .AddTo(Disposables());
    // The player's state was given this clock when it was built, but the clock gets its client
    // only here, which is why SyncServerTime must be a later step.
    _serverTimeSystem->Init({.Client = &me.Front}).AddTo(Disposables());
    Disposable::Of(&_services->Windows.Make(*_windowPool)).AddTo(Disposables());
    LocalAdvertProvider::Connect(&*_services->Windows, &me.Front).AddTo(Disposables());
    LocalSignIn::Connect().AddTo(Disposables());
    _services->Markers.Make(std::make_unique<LocalMarkerStorage>());
    // Nothing is awaited, but this makes the function a coroutine: RunUntilDone takes only steps
    // that return a Task, and an exception then arrives through that task.
    co_return;
}

Task<> ClientInitializationScene::SyncServerTime()
{
    return _serverTimeSystem->SyncTime();
}

void ClientInitializationScene::InitBank()
{
    const User& user = _services->Me->State;
    // The bank is made while the arguments are evaluated, so it exists before the purchase flow
    // that receives it.
    _services->Purchases.Make(user, _services->Bank.Make(user, *_services->GameData, *_services->Windows),
                              _services->Me->Front);
}

void ClientInitializationScene::PublishServices()
{
    // Many of these pointers come from dereferencing what earlier steps made, so this must follow
    // all of them. They own nothing: Services keeps the objects, and Dispose withdraws the
    // pointers.
    ClientDependenciesAsset::Instance().Set({
        .AuthClient = &*_services->Auth,
        .AuthResponse = &_services->AuthAnswer,
        .Content = _services->GameData.get(),
        .User = &_services->Me->State,
        .UserDiffHandler = &_services->Me->Front,
        .WindowManager = &*_services->Windows,
        .TemplatePool = _templatePool,
        .ScenesLoader = InputParams().ScenesLoader,
        .LocalizationSystem = _localizationSystem,
        .AudioSystem = _audioSystem,
        .Analytics = _appMetricaAnalytics,
        .AdvertSystem = _services->Adverts.get(),
        .NakamaClient = &*_services->Link,
        .MarkerSystem = &*_services->Markers,
        .LocalDataStorage = &*_services->LocalData,
        .BankExchangeHandler = &*_services->Bank,
        .PurchaseFlow = &*_services->Purchases,
        .RealtimeClient = _realtimeClient,
        .RaceTravel = &_services->Travel.Make(InputParams().ScenesLoader, _realtimeClient, WorldParams()),
        .Tutorial = &_services->Tutorial,
    });
}

Task<> ClientInitializationScene::StartWorldLoading()
{
    // Only begins the loading, so that it overlaps with the steps in between; LoadWorldScenes
    // later waits for its end through FinishWorldLoading.
    return InputParams().ScenesLoader->StartWorldLoading(BuildInfoSettings::LoadInstance()->WorldSceneAddress());
}

void ClientInitializationScene::InitLocalization()
{
    _localizationSystem->Init({}).AddTo(Disposables());
}

Task<> ClientInitializationScene::GetRealtimeRegionConfig()
{
    const AuthResponse& answer = _services->AuthAnswer;
    // Goes through Client(), so it cannot be moved ahead of PublishServices.
    const RealtimeConfigResponse config = co_await Client().AuthClient->GetRealtimeConfigAsync(
        LocalizationSystem::Code(), answer.MetaServerIP, answer.ServerKey, Client().User->UserId());
    _services->Region = co_await RegionChoice::GetBestRegion(config.Regions);
}

void ClientInitializationScene::GetEventCycleData()
{
    // Null in builds without a debug window, as the setting HasDebugWindow decides at the start.
    if (InputParams().DebugWindow)
        InputParams().DebugWindow->OnClientInitialized();
    Client().User->VideoAdsController().StartWatchingForRefresh().AddTo(Disposables());
    _services->Windows->PrewarmWindows();
    // The timed events may come later than the world.
    AskUntilAnswered(*Client().UserDiffHandler, [] {
        return Client().User->Events().GetEventCycleData();
    }).AddTo(Disposables());
}

void ClientInitializationScene::ReportRealtimeReady()
{
    // The tasks are not awaited: each waits by itself for the screen to reach Loaded, which may be
    // long after this step. Awaiting them here would hold up the very loading they wait for.
    for (const NakamaClient::ResumedCall& call : _services->Link->ResumedPay())
        TellOfEarlierPay(call, &Screen()).AddTo(Disposables());
    // Subscribed before either way of connecting begins, so the first connection is not missed.
    SendTechnicalOn(_realtimeClient->Ready().When(true).AsUnit(), "09_tech_realtimeServerConnected")
        .AddTo(Disposables());
}

// Used twice, for RaceTravel and for the first loading of the world, so both pass on the same set.
// It dereferences the updater, and so needs LoadContent to have run.
WorldEntryPointParams ClientInitializationScene::WorldParams() const
{
    return {.ServerTimeSystem = _serverTimeSystem,
            .WebContentUpdater = &*_services->Updater,
            .GameRestarter = InputParams().GameRestarter,
            .LoadingScreen = InputParams().LoadingScreen,
            .AuthStatusWindow = InputParams().AuthStatusWindow,
            .DebugWindow = InputParams().DebugWindow};
}

Task<> ClientInitializationScene::LoadWorldScenes()
{
    const Task<> loading = InputParams().ScenesLoader->FinishWorldLoading(
        WorldParams(), [this] { _appMetricaAnalytics->SendTechnical("08_tech_WorldLoadSuccess"); });
    co_await loading;
    _services->HasWorld = true;
    _appMetricaAnalytics->SendTechnical("10_tech_playerLoaded");
}

// Dereferences Region without a check; InitAsync calls this only when there is one.
Task<> ClientInitializationScene::ConnectToGame()
{
    // A player who is still being led has the streets to themselves.
    const bool blocksOthers = !Client().User->Tutorial().HardSteps().Contains(TutorialSteps::BikeCollect.Code);

    const RegionChoice::Region& region = *_services->Region;
    ShowConnecting(Screen());
    co_await _realtimeClient->Connect(region.OrleansServerIP, region.OrleansServerPortRealtime,
                                      region.OrleansServerPort, Client().User->UserId(), blocksOthers);
    co_await JoinRoom(region.OrleansServerRoomId);
    _realtimeClient->StartDoReconnect();
}

Task<> ClientInitializationScene::ConnectToLocalGameServer()
{
    const LocalGameServerPorts ports = *_environmentData->LocalGameServer;
    ShowConnecting(Screen());
    co_await _realtimeClient->Connect(std::string(Endpoint::Loopback), ports.RealtimePort, ports.WWWPort,
                                      Client().User->UserId(), false);
    const std::optional<std::vector<RoomInfo>> rooms = co_await _realtimeClient->GetRoomList();
    std::optional<RoomInfo> room;
    // Takes the first room listed, so of rooms A and B it is A. An empty list and a request
    // without an answer are treated alike: a room is created for the world of this build.
    if (rooms && !rooms->empty())
        room = rooms->front();
    else
        room = co_await _realtimeClient->CreateRoom(BuildInfoSettings::LoadInstance()->WorldSceneAddress());
    const std::string roomId = room ? room->RoomId : "";
    co_await JoinRoom(roomId);
    _realtimeClient->StartDoReconnect();
}

// The id is taken by value, so it outlives the suspension while the server answers. Without a
// room, or with one that names no scene, the method ends quietly and records nothing as visited.
Task<> ClientInitializationScene::JoinRoom(std::string roomId)
{
    const std::optional<RoomInfo> room = co_await _realtimeClient->JoinRoom(roomId);
    if (!room || room->SceneName.empty())
        co_return;
    // Checked before the settings are touched, so a room with another world does not become the
    // last room or a visited one.
    if (room->SceneName != BuildInfoSettings::LoadInstance()->WorldSceneAddress())
        co_return co_await RefuseWorldOf(*room);
    Client().User->Settings().AddRoomToVisited(room->RoomName, room->LanguageCode);
    Client().User->Settings().UpdateLastRoomName(room->RoomName);
}

/// Its riders would drive through the houses of this one.
Task<> ClientInitializationScene::RefuseWorldOf(RoomInfo room)
{
    // The link is closed before the message is shown, so nothing from that room reaches this world
    // while the player reads.
    _realtimeClient->Dispose();
    // Keeps what follows the last slash: in "maps/Harbour" the slash is at 4, so the text from 5
    // on is "Harbour". Without a slash, npos + 1 wraps to 0 and the whole name is kept.
    const std::string world = room.SceneName.substr(room.SceneName.find_last_of('/') + 1);
    const std::string reason = Format(_localizationSystem->TextOf("starterror_otherworld"), world);
    Log::Error(reason);
    // The window is given the request to quit in place of a retry, as trying again would meet the
    // same world.
    const Task<> read = StatusWindow().Show(ClientError(ClientErrorType::None, reason), Loop::RequestQuit);
    co_await read;
}

// The caller must keep the returned subscription for as long as it is wanted. The step name is
// held as a bare pointer, so pass a literal or other text that outlives the subscription.
Disposable ClientInitializationScene::SendTechnicalOn(const Observable<>& milestone, const char* stepName)
{
    return milestone.Subscribe([this, stepName] { _appMetricaAnalytics->SendTechnical(stepName); });
}

void ClientInitializationScene::ReportStatusWindow()
{
    // Makes one handler for each result. The inner lambda copies this and the result, so it stays
    // usable after reportAs and this method are gone.
    const auto reportAs = [this](const char* result) {
        return [this, result](const ClientError& error) {
            _appMetricaAnalytics->SendPopup("error_screen", EnumText(error.Type), result);
        };
    };
    StatusWindow().Shown().Subscribe(reportAs("show")).AddTo(Disposables());
    StatusWindow().RetryButtonClicked().Subscribe(reportAs("accept")).AddTo(Disposables());
}

// Needs the error handler to exist, so ConnectNakama calls it right after making that. Socket
// errors take a different analytics call from the rest, though both carry the same fields.
void ClientInitializationScene::ReportLinkErrors()
{
    const auto reportError = [this](const ClientError& error) {
        if (error.Type == ClientErrorType::NakamaSocketError)
            _appMetricaAnalytics->SendError(EnumText(error.Type), "battle", error.DetailedMessage);
        else
            _appMetricaAnalytics->SendErrorEvent(EnumText(error.Type), "battle", error.DetailedMessage);
    };
    const auto reportRecovery = [this](ClientErrorHandler::Recovery recovery) {
        // Only two words are sent: whatever is not an attempt is reported as a success, so a new
        // kind of recovery would need a case of its own here.
        const bool isAttempt = recovery == ClientErrorHandler::Recovery::Attempt;
        _appMetricaAnalytics->SendSessionRecovery(isAttempt ? "attempt" : "success");
    };
    _services->ErrorHandler->ErrorReported().Subscribe(reportError).AddTo(Disposables());
    _services->ErrorHandler->SessionRecovery().Subscribe(reportRecovery).AddTo(Disposables());
}
}
