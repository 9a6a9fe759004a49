#include "Engine/Reactive/ReactiveCommand.h"
#include "Promise.h"
#include "Shared/Link/IMetaLink.h"
#include "Shared/Link/RpcIdProvider.h"
#include "Shared/User/Diff.h"
#include "Shared/User/IServerTimeSystem.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

using namespace Game;

namespace
{
constexpr int RecordsPerList = 100;

struct Notification
{
    RECORD(Notification)
    std::string error;
    Diff diff;
};
DESCRIBE(Notification, FIELD(error), FIELD(diff));

/// Five lists of as many records, in all of which the value is `value`.
std::string NotificationWith(int value)
{
    Diff diff;
    auto& slots = diff.bikes.emplace().slots.emplace();
    auto& steps = diff.tutorial.emplace().hardSteps.emplace();
    auto& pickUps = diff.collectables.emplace().repeatableCollectables.emplace();
    auto& missions = diff.fastTrackMissions.emplace().missions.emplace();
    auto& jumps = diff.jumpChecks.emplace().inProgressJumpChecks.emplace();
    for (int i = 0; i < RecordsPerList; ++i)
    {
        const std::string code = "record_" + std::to_string(i);
        // Five slots share each first number, so record 12 gets 2, while the code stays unique in
        // the list.
        slots.push_back({i / 5, code, value});
        steps.push_back({code, value});
        pickUps.push_back({i, value});
        missions.push_back({code, value});
        jumps.push_back({code, {{value}}});
    }
    return Records::ToText(Notification{.diff = diff}, {.SkipNone = true});
}

/// It only ever notifies.
struct Server : IMetaLink, IServerTimeSystem
{
    Task<std::optional<std::string>> RpcText(std::string, std::string) override { return {}; }
    Task<std::optional<std::vector<StoredObject>>> GetCollectionData(std::string, std::vector<std::string>) override
    {
        return {};
    }
    Observable<std::string> NotificationReceived() const override { return Notifications; }
    Observable<std::string> LateReplyReceived() const override { return {}; }
    int64_t GetTimeSec() const override { return 0; }

    ReactiveCommand<std::string> Notifications;
};

void ApplyDiff(benchmark::State& state)
{
    // The two texts have the same codes but different values, so each turn changes all the
    // records. With one text, turns after the first would bring nothing new. The index flips
    // before use, so value 2 goes first.
    const std::array texts = {NotificationWith(1), NotificationWith(2)};
    const std::unique_ptr<Content> content = Content::LoadShipped();
    Server server;
    RpcIdProvider rpcIds;
    UserDiffHandler front(server, rpcIds);
    User user("player", front, *content, nullptr, server);
    // The user needs the handler when it is made, and the handler needs the user, so the second
    // link is set afterwards. It must be there before the first notification.
    front.InjectUser(user);

    size_t turn = 0;
    for (auto _ : state)
        server.Notifications.Execute(texts[turn ^= 1]);
    // Guards against timing a handler that does nothing. Repeated codes must replace slots, not
    // add to them, so the count stays at 100 however many turns ran. An error here leaves the time
    // NaN, and the promise counts as broken.
    if (user.Bikes().Slots().Count() != RecordsPerList)
        state.SkipWithError("The diff was not applied");
}

void ReadRecords(benchmark::State& state)
{
    const std::array texts = {NotificationWith(1), NotificationWith(2)};
    size_t turn = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(Records::FromText<Notification>(texts[turn ^= 1]));
}

const auto applying = Bench::Promise::Ratio("Player state: applying a diff of 500 changed records / reading it",
                                            ApplyDiff, ReadRecords, 2);
}
