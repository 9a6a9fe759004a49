#pragma once

#include "Engine/Scene/Asset.h"
#include "Runtime/Game.h"

namespace Game
{
class AudioSystem;
class AuthClient;
class BankExchangeHandler;
class Content;
class IAdvertSystem;
class IAnalytics;
class IRaceTravel;
class IWindowManager;
class LocalDataStorage;
class LocalizationSystem;
class MarkerSystem;
class NakamaClient;
class PurchaseFlow;
class RealtimeClient;
class RewardModelFactory;
class RewardsController;
class ScenesLoader;
class TemplatePool;
class TutorialGate;
class User;
class UserDiffHandler;
struct AuthResponse;

/// The services of one start of the client. None is owned here, and each is none until it is set.
struct ClientServices
{
    Ref<Game::AuthClient> AuthClient;
    const Game::AuthResponse* AuthResponse = nullptr;
    const Game::Content* Content = nullptr;
    Ref<Game::User> User;
    Ref<Game::UserDiffHandler> UserDiffHandler;
    Ref<IWindowManager> WindowManager;
    Ref<Game::TemplatePool> TemplatePool;
    Ref<Game::ScenesLoader> ScenesLoader;
    Ref<Game::LocalizationSystem> LocalizationSystem;
    Ref<Game::AudioSystem> AudioSystem;
    Ref<IAnalytics> Analytics;
    Ref<IAdvertSystem> AdvertSystem;
    Ref<Game::NakamaClient> NakamaClient;
    Ref<Game::MarkerSystem> MarkerSystem;
    Ref<Game::LocalDataStorage> LocalDataStorage;
    Ref<Game::BankExchangeHandler> BankExchangeHandler;
    Ref<Game::PurchaseFlow> PurchaseFlow;
    Ref<Game::RealtimeClient> RealtimeClient;
    Ref<IRaceTravel> RaceTravel;
    Ref<TutorialGate> Tutorial;

    // Those of the loaded world.
    Ref<Game::RewardModelFactory> RewardModelFactory;
    Ref<Game::RewardsController> RewardsController;
};

/// The one container of client-wide services. Components read it as `Client().User->Money()`. Only what starts a
/// scene writes it: the initialisation sequence, a bench scene, a test.
class ClientDependenciesAsset final : public Asset, public ClientServices
{
    OBJECT_TYPE(ClientDependenciesAsset)

    static constexpr const char* AssetPath = "builtin/ClientDependenciesAsset";

    /// Lasts until `Loop::Reset`.
    static ClientDependenciesAsset& Instance();

    /// Replaces all services: `Set({.Content = &content, .TemplatePool = pool})`.
    void Set(const ClientServices& services) { static_cast<ClientServices&>(*this) = services; }
    /// Whoever set the services calls this before they end.
    void Clear() { Set({}); }
};
}
