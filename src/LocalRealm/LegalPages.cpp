#include "LocalRealm/LegalPages.h"

#include "Engine/Net/HttpServer.h"

namespace LocalRealm
{
using namespace Engine;

namespace
{
constexpr std::string_view Head = R"(<!doctype html><meta charset="utf-8"><title>Varnholt</title>
<style>body{max-width:40em;margin:3em auto;padding:0 1em;font:18px/1.5 sans-serif;background:#141928;color:#f5f7fc}
h1{color:#ffbb45}</style>)";

constexpr std::string_view Terms = R"(<h1>Terms of use</h1>
<p>Varnholt is free to play. Its coins, gems and likes are earned in the game: they cannot be bought, and have no value
outside it.</p>
<p>Your name and what you write in the chat are shown to the other riders in your room. Be decent to them.</p>
<p>The game comes as it is, without a warranty.</p>
<div lang="ko"><h1>이용 약관</h1>
<p>Varnholt는 무료 게임입니다. 코인, 보석, 좋아요는 게임 안에서만 얻을 수 있으며, 구매할 수 없고 게임 밖에서는 가치가 없습니다.</p>
<p>이름과 채팅 내용은 같은 방의 라이더에게 표시됩니다. 서로 예의를 지켜 주세요.</p>
<p>이 게임은 어떠한 보증 없이 있는 그대로 제공됩니다.</p></div>)";

constexpr std::string_view Privacy = R"(<h1>Privacy policy</h1>
<p>The game's server runs on your own machine and listens only there. Nothing about you leaves it.</p>
<p>Its data folder holds a random id, your name, your progress, your settings and a record of what happened in the game.
Delete the folder, and all of that is gone.</p>
<p>Adverts and store accounts are stand-ins that talk to nobody.</p>
<div lang="ko"><h1>개인정보 처리방침</h1>
<p>이 서버는 사용자의 컴퓨터에서만 실행되며, 어떤 정보도 밖으로 보내지 않습니다.</p>
<p>데이터 폴더에는 임의의 ID, 이름, 진행 상황, 설정, 플레이 기록이 저장됩니다. 폴더를 삭제하면 모두 지워집니다.</p>
<p>광고와 스토어 계정은 외부와 통신하지 않는 대체 기능입니다.</p></div>)";
}

void ServeLegalPages(HttpServer& http)
{
    const auto page = [](std::string_view body) {
        return [html = std::string(Head).append(body)](const HttpExchange& exchange) {
            exchange.Reply(200, html, "text/html; charset=utf-8");
        };
    };
    http.Route("/terms", page(Terms));
    http.Route("/privacy", page(Privacy));
}
}
