/*
 * Answers the game's HTTP requests and socket calls from one player store, on the realm's thread.
 * A sign-in yields a token; the token names the caller for account and storage reads and for
 * opening a socket, which then joins `_sessions`. A socket message passes from `Receive` through
 * `Call`, where a fault may strike, to `Run`, which applies the rule and tells the player's other
 * sockets. `_told` keeps hashes of what clients know, so that changes made outside their calls can
 * be found and sent as notifications. The public operations enter through `_thread.Invoke`, so the
 * shared lists need no lock of their own.
 */
#include "LocalRealm/Meta/MetaServer.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Text.h"
#include "Engine/Net/Digest.h"
#include "Engine/Net/Encoding.h"
#include "Engine/Net/SecureRandom.h"
#include "Engine/Net/WebSocket.h"
#include "LocalRealm/Meta/CallRunner.h"
#include "LocalRealm/Realm.h"
#include "Runtime/Extensions/TimeExtensions.h"
#include "Shared/Link/CallEnvelope.h"
#include "Shared/Link/StoredObject.h"
#include "Shared/User/Diff.h"

#include <algorithm>
#include <chrono>
#include <unordered_set>
#include <utility>

namespace LocalRealm
{
using namespace Engine;
using namespace Game;

namespace
{
// Both limits are inclusive and count bytes: lengths 10 and 128 pass, 9 and 129 are refused.
constexpr size_t ShortestDeviceId = 10;
constexpr size_t LongestDeviceId = 128;
// Counted before duplicates are dropped, so 257 entries are refused even if they name one
// document.
constexpr size_t MaxObjectsPerRead = 256;
/// All that a damaged file can cost.
constexpr double SecondsBetweenSafeguards = 15;
// A call that changes nothing looks at once and doesn't wait for this timer.
constexpr double SecondsBetweenLooksForOthers = 1;

/// A network whose accounts can be linked, by its names in the game and in the protocol.
struct Network
{
    // Also the name under which the store keeps the link, and a part of the secret, so changing it
    // orphans existing links.
    const char* AuthCode;
    const char* Route;
    // The field of the sign-in body that holds the proof.
    const char* TokenKey;
    // The field of the account reply, which is there only if the network is linked.
    const char* IdKey;
};
// The constructor makes a route of each row and `ReadAccount` looks for a link for each, so a new
// row needs no other change here.
constexpr Network Networks[] = {{"GooglePlay", "/v2/account/authenticate/google", "token", "google_id"},
                                {"GameCenter", "/v2/account/authenticate/gamecenter", "signature", "gamecenter_id"},
                                {"Facebook", "/v2/account/authenticate/facebook", "token", "facebook_id"}};

/// The failure of an HTTP request, with its status and the protocol's code for it.
struct RequestError
{
    // Keeps the two numbers together, so that a throw can't pair a status with the wrong code.
    struct Kind
    {
        int Status;
        int Code;
    };
    static constexpr Kind InvalidArgument{400, 3};
    static constexpr Kind NotFound{404, 5};
    static constexpr Kind Internal{500, 13};
    static constexpr Kind PermissionDenied{403, 7};
    static constexpr Kind Unauthenticated{401, 16};
    static constexpr Kind Unavailable{503, 14};

    // The status goes in the response head, the code and message in the body: `NotFound` gives 404
    // with a body whose `code` is 5.
    void SendTo(const HttpExchange& exchange) const
    {
        exchange.Reply(What.Status, Json::Object({{"code", What.Code}, {"message", Message}}).ToText());
    }

    Kind What;
    std::string Message;
};

// The `code` of an error envelope. Sending one leaves the socket open, and the client can go on
// calling.
enum class SocketError
{
    UnrecognizedPayload = 1,
    FunctionNotFound = 6,
    FunctionException = 7,
};

/// Logs it, and gives the sentence that tells the player why.
std::string ReportStorageFault(const DatabaseError& error)
{
    std::string message = Format("{0}: {1}", CannotSaveError, error.what());
    LogSink::Error(message);
    return message;
}

// Equality rests on the JSON text, so a section counts as changed if it is merely written
// differently. `std::hash` may give other values in another run or build, so keep these in memory
// and never store them.
size_t HashOf(const Json& section)
{
    return std::hash<std::string>()(section.ToText());
}

// Turns what a handler throws into an HTTP reply; other exception types pass through. The sign-in
// and read handlers reply as their last step, so an exception from their work still finds the
// request unanswered.
HttpServer::Handler Answering(HttpServer::Handler serve)
{
    return [serve = std::move(serve)](const HttpExchange& exchange) {
        try
        {
            serve(exchange);
        }
        catch (const RequestError& error)
        {
            error.SendTo(exchange);
        }
        catch (const JsonError& error)
        {
            RequestError{RequestError::InvalidArgument, error.what()}.SendTo(exchange);
        }
        catch (const DatabaseError& error)
        {
            RequestError{RequestError::Internal, ReportStorageFault(error)}.SendTo(exchange);
        }
    };
}

// Gives what follows the scheme: "Bearer abc" gives "abc" when asked for "Bearer". Another scheme,
// or other letter case, gives an empty view, which then goes through the same check as a wrong
// credential.
std::string_view Credentials(const HttpExchange& exchange, std::string_view scheme)
{
    std::string_view value = exchange.Head.Field("authorization");
    return Text::TakeUntil(value, " ") == scheme ? value : std::string_view();
}

/// `cid` is what the client marked its request with, or null.
void SendEnvelope(WebSocket& socket, const Json& cid, std::string_view kind, Json message)
{
    // A `cid` that isn't text is left out, as with notifications, which answer no request.
    Json envelope = Json::Object();
    if (cid.IsText())
        envelope.Add("cid", cid);
    // The kind is the name of the field, not a value: a pong is {"cid": "7", "pong": {}}.
    envelope.Add(kind, std::move(message));
    socket.Send(Opcode::Text, envelope.ToText());
}

void SendError(WebSocket& socket, const Json& cid, SocketError code, std::string_view message)
{
    SendEnvelope(socket, cid, "error", Json::Object({{"code", static_cast<int>(code)}, {"message", message}}));
}

// The id is new for each send, so two sockets of one player get the same content under different
// ids.
void SendNotification(WebSocket& socket, const std::string& content)
{
    const Json notification =
        Json::Object({{"id", SecureRandom::Guid()}, {"subject", "diff"}, {"content", content}, {"code", 1}});
    SendEnvelope(socket, {}, "notifications", Json::Object({{"notifications", Json::List({notification})}}));
}
}

// The routes and timers keep `this`, so the server must stay at its address for as long as the
// HTTP server or the thread can call them.
MetaServer::MetaServer(NetThread& thread, HttpServer& http, const RealmOptions& options)
    : _thread(thread), _clock(options.Clock), _isVerbose(options.IsVerbose),
      _store(options.DatabasePath, options.IsFresh)
{
    // A clock from the options sets the time for tokens and rules alike. Delayed replies don't
    // follow it; they wait in real time.
    if (!_clock)
        _clock = [] { return ToTimestamp(UtcNow()); };
    // The fault is met before the handler, so a struck request changes nothing, and inside
    // `Answering`, which turns the throw into a reply. `answer` is captured by value because the
    // route outlives this constructor.
    const auto serve = [&](const char* path, void (MetaServer::*answer)(const HttpExchange&)) {
        http.Route(path, Answering([this, answer](const HttpExchange& exchange) {
                       MeetFault(exchange);
                       (this->*answer)(exchange);
                   }));
    };
    serve("/v2/account/authenticate/device", &MetaServer::AuthenticateDevice);
    for (const Network& network : Networks)
        serve(network.Route, &MetaServer::AuthenticateSocial);
    serve("/v2/account", &MetaServer::ReadAccount);
    serve("/v2/storage", &MetaServer::ReadStorage);
    serve("/ws", &MetaServer::OpenSocket);
    _thread.Every(SecondsBetweenSafeguards, [this] {
        _store.Safeguard();
        return true;
    });
    _thread.Every(SecondsBetweenLooksForOthers, [this] {
        TellNewsOfOthers();
        return true;
    });
}

// A valid token isn't enough: the account is looked up again for each request, so a ban or a wiped
// store also stops tokens issued earlier. The reasons share one message. Calls on an open socket
// don't come through here, which is why `Ban` closes sockets.
Caller MetaServer::CallerOf(std::string_view token)
{
    const std::optional<Caller> caller = _tokens.Check(token, _clock());
    const std::optional<Account> account = caller ? _store.Find(caller->UserId) : std::nullopt;
    if (!account || account->IsBanned)
        throw RequestError{RequestError::Unauthenticated, "Auth token invalid"};
    return *caller;
}

// Compares the whole path, so a fault with an empty name waits for a socket call and is not spent
// on a request. Its `What` isn't looked at.
void MetaServer::MeetFault(const HttpExchange& exchange)
{
    const auto found = std::ranges::find(_faults, exchange.Path, &Fault::CallName);
    if (found == _faults.end())
        return;
    // Copies the text before `erase` makes `found` invalid.
    const RequestError error{RequestError::Unavailable, found->Text};
    _faults.erase(found);
    throw error;
}

// The key is sent as the user name of Basic authentication with an empty password, hence the
// colon. Unreadable Base64 becomes an empty string, which can't match, as the expected text has at
// least that colon.
void MetaServer::CheckServerKey(const HttpExchange& exchange) const
{
    if (!Digest::SecretsEqual(Encoding::FromBase64(Credentials(exchange, "Basic")).value_or(""), ServerKey() + ":"))
        throw RequestError{RequestError::Unauthenticated, "Server key invalid"};
}

void MetaServer::AuthenticateDevice(const HttpExchange& exchange)
{
    CheckServerKey(exchange);
    const std::string deviceId = Json::Parse(exchange.Body)["id"].AsText();
    if (deviceId.size() < ShortestDeviceId || deviceId.size() > LongestDeviceId)
        throw RequestError{RequestError::InvalidArgument, "Device ID invalid, must be 10-128 bytes."};

    std::optional<Account> account;
    bool isNew = false;
    // Finding, creating and signing in form one transaction, so a rule that throws doesn't leave
    // an account half set up.
    _store.Transact([&] {
        account = _store.FindByDevice(deviceId);
        // Only the exact value "false" forbids creation; a missing parameter allows it. An unknown
        // device with create=false leaves `account` empty, which becomes a 404 below.
        isNew = !account && exchange.Parameter("create") != "false";
        if (!account && !isNew)
            return;
        PlayerTransaction player(_store, isNew ? _store.Create(deviceId) : *account, _clock());
        // For a player not yet in `_told`, `TellNews` only records the hashes and sends nothing. A
        // prize paid by `SignIn` then differs from them and goes out when the socket opens. A new
        // player has no earlier state to compare with.
        if (isNew)
            _calls.SetUpNewPlayer(player);
        else if (!_told.contains(player.UserId()))
            TellNews(player.UserId()); // so that what the sign-in changes will be news
        _calls.SignIn(player);
        // Read again, because the rules that just ran may have changed the stored account.
        account = _store.Find(player.UserId());
    });
    // The token is issued with the digest of the device, not with its plain id.
    AnswerWithSession(exchange, account, _store.DigestOf(deviceId), isNew);
}

/// Accounts are made for devices only, whatever the request asks for.
void MetaServer::AuthenticateSocial(const HttpExchange& exchange)
{
    // Checked before the body is parsed, so a caller without the key learns nothing about the
    // proof.
    CheckServerKey(exchange);
    // The search can't fail, as this handler is registered for the routes of this table only.
    const Network& network = *std::ranges::find(Networks, exchange.Path, &Network::Route);
    const Json proof = Json::Parse(exchange.Body);
    const std::string& token = proof[network.TokenKey].AsText();
    if (token.empty())
        throw RequestError{RequestError::InvalidArgument, "A token is required."};
    // `player_id` goes in as the JSON value it came as. The link is found only if network, id and
    // token all equal those it was stored with.
    const std::string secret = PlayerStore::SocialSecret(network.AuthCode, proof["player_id"], token);
    AnswerWithSession(exchange, _store.FindBySocialLink(secret), /*deviceDigest*/ {}, /*isNew*/ false);
}

// The last step of both sign-ins. A missing account gives 404 and a banned one 403, and neither
// gets a token.
void MetaServer::AnswerWithSession(const HttpExchange& exchange, const std::optional<Account>& account,
                                   std::string_view deviceDigest, bool isNew)
{
    if (!account)
        throw RequestError{RequestError::NotFound, "User account not found."};
    if (account->IsBanned)
        throw RequestError{RequestError::PermissionDenied, "User account banned."};
    if (_isVerbose)
        LogSink::Info(Format("{0} signs in{1}", account->UserId, isNew ? " for the first time" : ""));
    const std::string token = _tokens.Issue(*account, deviceDigest, _clock());
    exchange.Reply(200, Json::Object({{"created", isNew}, {"token", token}}).ToText());
}

void MetaServer::ReadAccount(const HttpExchange& exchange)
{
    const std::string userId = CallerOf(Credentials(exchange, "Bearer")).UserId;
    Json user = Json::Object({{"id", userId}, {"username", AccountOf(userId).Username}});
    // The value is the digest of the link's secret, not the player's id at the network; it shows
    // that a link exists.
    for (const Network& network : Networks)
        if (const std::optional<std::string> id = _store.SocialId(userId, network.AuthCode))
            user.Add(network.IdKey, *id);
    exchange.Reply(200, Json::Object({{"user", user}}).ToText());
}

// The token is checked before the method: a bad token gives 401 for any method, a good one with
// anything but POST gives 403.
void MetaServer::ReadStorage(const HttpExchange& exchange)
{
    const std::string userId = CallerOf(Credentials(exchange, "Bearer")).UserId;
    if (exchange.Method != "POST")
        throw RequestError{RequestError::PermissionDenied, "Only the server writes documents."};
    const auto wanted = Records::FromJson<std::vector<StoredObject>>(Json::Parse(exchange.Body)["object_ids"]);
    if (wanted.size() > MaxObjectsPerRead)
        throw RequestError{RequestError::InvalidArgument, "Too many objects."};

    // What the caller may not read is left out like what does not exist. Each document comes once, however often it is
    // named, so an answer is no larger than the account.
    Json objects = Json::List();
    std::unordered_set<std::string> named;
    for (StoredObject object : wanted)
    {
        // The insertion stands last, so only keys that passed the other two tests are recorded. Of
        // a key named three times, the second and third are skipped here.
        if (object.UserId != userId || object.Collection != UserModelsCollection || !named.insert(object.Key).second)
            continue;
        if (std::optional<std::string> value = _store.Read(userId, object.Collection, object.Key))
        {
            object.Value = std::move(*value);
            Json found = Records::ToJson(object);
            // Derived from the text alone, so an unchanged document keeps its version without the
            // store counting writes.
            found.Add("version", Encoding::ToHex(Digest::Md5(object.Value)));
            found.Add("permission_read", 1); // the owner only
            objects.Add(std::move(found));
        }
    }
    exchange.Reply(200, Json::Object({{"objects", objects}}).ToText());
}

void MetaServer::OpenSocket(const HttpExchange& exchange)
{
    // Comes before the upgrade, so a bad token is still answered as plain HTTP with 401.
    const Caller caller = CallerOf(exchange.Parameter("token"));
    WebSocketOptions options = WebSocketOptions::Server();
    options.Received.MaxMessageSize = MaxSocketMessageSize;
    const Session session{caller, WebSocket::Accept(exchange, options)};
    if (!session.Socket)
        return;
    // Must precede `TellNews` below, which reaches the client through `_sessions`.
    _sessions.push_back(session);
    session.Socket->SetHandlers({
        .OnMessage = [this, session](const FrameReader::Message& message) { Receive(session, message.Payload); },
        .OnClosed =
            [this, session](const std::string&) {
                // Matched by socket, as one player may have several. It erases from the vector
                // that the senders loop over, so it must not run in the middle of such a loop.
                std::erase_if(_sessions, [&](const Session& other) { return other.Socket == session.Socket; });
            },
    });
    TellNews(session.UserId);
}

// Replaces the hashes of the sections in the diff and leaves the others. Without it the next
// `TellNews` would send the same change again. It relies on a section having the same text in a
// diff as in its stored document.
void MetaServer::NoteTold(const std::string& userId, const Json& diff)
{
    for (const Json& section : diff.Members())
        _told[userId][section.Name()] = HashOf(section);
}

/// Sends the sections that are stored otherwise than the client was told. A sign-in may have paid a prize, and a client
/// that only reconnects doesn't read its documents again. What it was never told, it has read.
void MetaServer::TellNews(const std::string& userId)
{
    const PlayerTransaction player(_store, AccountOf(userId), _clock());
    Json news = Json::Object();
    for (const FieldDesc& section : Diff::Desc.Fields)
    {
        try
        {
            Json stored = player.ReadJson(DocumentKey(section));
            // Taken before `stored` is moved into the news.
            const size_t hash = HashOf(stored);
            // An unknown section is inserted with the present hash, so it compares equal and isn't
            // sent. If the client was told 5 and the store now gives 9, the entry becomes 9 and
            // the section is sent once.
            const auto known = _told[userId].try_emplace(std::string(section.Name()), hash).first;
            if (std::exchange(known->second, hash) != hash)
                news.Add(section.Name(), std::move(stored));
        }
        catch (const JsonError&)
        {
            continue; // the next rule that reads it tells of the damage, and restores it
        }
    }
    if (!news.Members().empty())
        Notify(userId, NotificationOf(news));
}

/// Games on one data folder have a realm each, and what one has bought, another must not go on offering.
void MetaServer::TellNewsOfOthers()
{
    // Goes over all sessions, as the check doesn't tell whose data changed. Two sockets of one
    // player cause no double news: the first pass notifies both and updates the hashes, so the
    // second finds nothing.
    if (!_store.HaveOthersWritten())
        return;
    for (const Session& session : _sessions)
        if (_store.Find(session.UserId)) // the other may have begun anew
            TellNews(session.UserId);
}

void MetaServer::Receive(const Session& session, std::string_view text)
{
    // Declared outside the `try` so that the error can carry the `cid`. If parsing itself fails,
    // this is still null and the error goes without one.
    Json envelope;
    try
    {
        envelope = Json::Parse(text);
        if (envelope.Find("ping"))
            return SendEnvelope(*session.Socket, envelope["cid"], "pong", Json::Object());
        const Json& call = envelope["rpc"];
        // A null payload is passed on as empty text; any other value must be text.
        Call(session, envelope["cid"], call["id"].AsText(), call["payload"].IsNull() ? "" : call["payload"].AsText());
    }
    catch (const JsonError& error)
    {
        LogSink::Error(Format("{0} sent an envelope that cannot be read: {1}", session.UserId, error.what()));
        SendError(*session.Socket, envelope["cid"], SocketError::UnrecognizedPayload, "Unrecognized message.");
    }
}

void MetaServer::Call(const Session& session, const Json& cid, const std::string& name, const std::string& payload)
{
    // Before faults and lookup, so the listener also hears calls that are dropped or have no rule.
    if (_callListener)
        _callListener(name, payload);
    // Captures by value, because a delayed or held answer runs after this method has returned. The
    // copied session keeps the socket object alive until then. The reply goes out before the
    // notification.
    const auto answer = [session, cid, name](const CallOutcome& outcome) {
        SendEnvelope(*session.Socket, cid, "rpc", Json::Object({{"id", name}, {"payload", outcome.Reply}}));
        if (!outcome.Notification.empty())
            SendNotification(*session.Socket, outcome.Notification);
    };
    // Taken before the name is looked up, so a call without a rule can use up a fault.
    const std::optional<Fault> fault = TakeFault(session, name, payload);
    if (!_calls.Find(name))
        return SendError(*session.Socket, cid, SocketError::FunctionNotFound, "RPC function not found");

    try
    {
        if (!fault)
            return answer(Run(session, name, payload));
        // `Refuse`, `Fail`, `Drop` and `Rubbish` never reach `Run`, so they leave the store as it
        // was.
        switch (fault->What)
        {
        case Fault::Kind::Refuse: return answer(CallOutcome::Refused(fault->Text));
        case Fault::Kind::Fail: return SendError(*session.Socket, cid, SocketError::FunctionException, fault->Text);
        case Fault::Kind::Drop: return;
        case Fault::Kind::Rubbish: return answer({.Reply = fault->Text});
        case Fault::Kind::Delay:
            // `Run` is an argument, so it is evaluated now and only the sending waits. With 2
            // seconds, the state changes and other sockets hear of it at once, and the caller's
            // reply follows 2 seconds later.
            return _thread.After(fault->Seconds, std::bind_front(answer, Run(session, name, payload)));
        case Fault::Kind::Hold: return _heldReplies.push_back(std::bind_front(answer, Run(session, name, payload)));
        case Fault::Kind::CutSocket: Run(session, name, payload); return session.Socket->Connection().Close();
        }
    }
    catch (const DatabaseError& error)
    {
        // The player gets the storage message itself, while the handler below keeps the details of
        // other failures in the log.
        SendError(*session.Socket, cid, SocketError::FunctionException, ReportStorageFault(error));
    }
    catch (const std::exception& error)
    {
        LogSink::Error(Format("The rule of {0} has failed: {1}", name, error.what()));
        SendError(*session.Socket, cid, SocketError::FunctionException, "The call has failed on the server");
    }
}

// The name must have a rule, as the result of `Find` is dereferenced unchecked; `Call` makes sure
// of that first.
CallOutcome MetaServer::Run(const Session& session, const std::string& name, const std::string& payload)
{
    const auto start = std::chrono::steady_clock::now();
    CallOutcome outcome = RunCall(_store, session, _clock(), name, *_calls.Find(name), payload);
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
    if (_isVerbose)
        LogSink::Info(Format("{0} {1} {2:F2} ms {3}", session.UserId, name, taken.count(), outcome.Remark));

    // A null diff means there is nothing to tell the player's other sockets.
    if (outcome.Diff.IsNull())
    {
        TellNewsOfOthers(); // which may be why it was refused
        return outcome;
    }
    NoteTold(session.UserId, outcome.Diff);
    // A second game of the same player stays in step.
    for (const Session& other : _sessions)
        if (other.UserId == session.UserId && other.Socket != session.Socket)
            SendNotification(*other.Socket, NotificationOf(outcome.Diff));
    return outcome;
}

// Takes the earliest added fault that fits. A `Refuse` passes over a repeated call, since its
// first run was applied, and stays listed for a later one. With a `Refuse` and then a `Drop` for
// the same name, a repeat meets the `Drop`.
std::optional<Fault> MetaServer::TakeFault(const Session& session, const std::string& name, const std::string& payload)
{
    const auto strikes = [&](const Fault& fault) {
        return (fault.CallName.empty() || fault.CallName == name) &&
               !(fault.What == Fault::Kind::Refuse && IsRepeat(_store, session.UserId, name, payload));
    };
    const auto found = std::ranges::find_if(_faults, strikes);
    if (found == _faults.end())
        return std::nullopt;
    // Copied first, as `erase` invalidates `found`.
    const Fault fault = *found;
    _faults.erase(found);
    return fault;
}

// For callers that need the player to exist; an unknown id throws instead of giving an empty
// account.
Account MetaServer::AccountOf(const std::string& userId)
{
    std::optional<Account> account = _store.Find(userId);
    if (!account)
        throw std::invalid_argument("There is no player " + userId);
    return *account;
}

// Runs between calls, never during one, so no call sees a half-edited table.
void MetaServer::EditRules(const std::function<void(CallTable&)>& edit)
{
    _thread.Invoke([&] { edit(_calls); });
}

void MetaServer::Update(const std::string& userId, const CallTable::Change& change)
{
    _thread.Invoke([&] {
        // Filled inside the transaction but sent after it, so clients never hear of a change that
        // was undone by a throw.
        Json diff;
        _store.Transact([&] {
            PlayerTransaction player(_store, AccountOf(userId), _clock());
            change(player);
            diff = player.Diff();
        });
        NoteTold(userId, diff);
        if (!diff.Members().empty())
            Notify(userId, NotificationOf(diff));
    });
}

// `TellNews` and `Update` come here already on the realm's thread, so `Invoke` must run the work
// directly in that case. A player without an open socket gets nothing, and the content isn't kept
// for later.
void MetaServer::Notify(const std::string& userId, const std::string& content)
{
    _thread.Invoke([&] {
        for (const Session& session : _sessions)
            if (session.UserId == userId)
                SendNotification(*session.Socket, content);
    });
}

// Saves the flag before closing, so a client that reconnects is refused: its token by `CallerOf`,
// a new sign-in by `AnswerWithSession`.
void MetaServer::Ban(const std::string& userId)
{
    _thread.Invoke([&] {
        Account account = AccountOf(userId);
        account.IsBanned = true;
        _store.Save(account);
        for (const Session& session : _sessions)
            if (session.UserId == userId)
                session.Socket->Close();
    });
}

void MetaServer::AddFault(Fault fault)
{
    _thread.Invoke([&] { _faults.push_back(std::move(fault)); });
}

// The list is emptied before sending, so a reply held meanwhile waits for the next release.
// Replies go out in the order they were held.
void MetaServer::ReleaseHeldReplies()
{
    _thread.Invoke([&] {
        for (const auto& send : std::exchange(_heldReplies, {}))
            send();
    });
}

// Closes the connection beneath the socket, where `Ban` closes the socket itself. The sessions are
// removed by their `OnClosed` handler, not here.
void MetaServer::CutSockets(const std::string& userId)
{
    _thread.Invoke([&] {
        for (const Session& session : _sessions)
            if (userId.empty() || session.UserId == userId)
                session.Socket->Connection().Close();
    });
}

// Bypasses `SendEnvelope`, so the text needn't be valid JSON, and `_told` isn't updated.
void MetaServer::SendRaw(const std::string& text)
{
    _thread.Invoke([&] {
        for (const Session& session : _sessions)
            session.Socket->Send(Opcode::Text, text);
    });
}

// Replaces the previous listener; an empty function ends the watching.
void MetaServer::WatchCalls(std::function<void(const std::string&, const std::string&)> listener)
{
    _thread.Invoke([&] { _callListener = std::move(listener); });
}
}
