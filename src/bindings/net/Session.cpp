/*
 * Binds the game session for Lua: connecting, sending, collecting received protocols and measuring
 * their flow. Sending and collecting work on the Lua stack directly, the one to pair a type number
 * with a stream, the other to fill a table that the script may reuse. The rest maps straight to
 * the session's members.
 */
#include "host/lua/Class.h"

#include "net/KZGameSession.h"

using namespace LuaInterface;
using KORV::CommonData, KORV::OctetsStream;

namespace Bindings {

namespace {

int sendLuaProtocol(lua_State* L) { // a type that is no number is 0
    auto* session = LuaStatic::CheckObj<KZGameSession>(L, 1);
    // Checked before anything is sent, so a wrong argument sends nothing. The stack holds the
    // session, the type and the stream, in this order.
    auto* body = LuaStatic::CheckObj<OctetsStream>(L, 3);
    session->SendNetData(CommonData(static_cast<std::int32_t>(lua_tointeger(L, 2)), body));
    return 0;
}

// Appends the type and the object of each protocol to the table, or to a new one.
int getProtocols(lua_State* L) {
    auto* session = LuaStatic::CheckObj<KZGameSession>(L, 1);
    if (lua_istable(L, 2))
        lua_pushvalue(L, 2);
    else
        lua_newtable(L);
    // Entries go after those already there, and the table isn't cleared. With 4 entries and two
    // protocols, the types land at 5 and 7 and the objects at 6 and 8, so scripts read in steps of
    // two.
    int length = static_cast<int>(lua_objlen(L, -1));
    for (const Ref<CommonData>& protocol : session->GetProtocols()) {
        // With the value pushed, the table is at -2; lua_rawseti pops the value again, so the
        // table is back on top for the next round and for the return.
        lua_pushinteger(L, protocol->getProtocolType());
        lua_rawseti(L, -2, ++length);
        LuaStatic::AddSceneNode2Lua(L, protocol.get());
        lua_rawseti(L, -2, ++length);
    }
    return 1;
}

} // namespace

ClassTable gameSession() {
    return Class<KZGameSession>()
        .staticField<&KZGameSession::KeepAliveCheckInterval>("KeepAliveCheckInterval")
        .method<&KZGameSession::ConnectToServer>("ConnectToServer")
        .method<&KZGameSession::Close>("Close")
        .function<&KZGameSession::Instance>("Instance")
        .method<&KZGameSession::OnPrtc_Challenge>("OnPrtc_Challenge")
        .method<&KZGameSession::OnPrtc_KeyExchange>("OnPrtc_KeyExchange")
        .method<[](KZGameSession& session, float) { session.Tick(); }>("Tick") // it has its own clock
        .method<&KZGameSession::CheckConnection>("CheckConnection")
        .method<&KZGameSession::GetProtocolCount>("GetProtocolCount")
        .method<&KZGameSession::SetProtocolFlowMeterTimeWindow>("SetProtocolFlowMeterTimeWindow")
        .method<&KZGameSession::GetProtocolAvgFlow>("GetProtocolAvgFlow")
        .method<&KZGameSession::GetProtocolPeakFlow>("GetProtocolPeakFlow")
        .method<&KZGameSession::AddProtocolFlowEvent>("AddProtocolFlowEvent")
        .raw<&sendLuaProtocol>("SendLuaProtocol")
        .raw<&getProtocols>("GetProtocols");
}

} // namespace Bindings
