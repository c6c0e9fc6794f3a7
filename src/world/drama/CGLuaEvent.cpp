/*
 * Keeps an event's values in the order of its kind's keys and hands them to the scripts in a Lua
 * table. Loading fills the values by index; preload and start write them into the table, which the
 * first of these calls makes and m_run keeps. Updates run the countdown that the kind asks for.
 * ReleaseResource tells the scripts a last time and gives the table up.
 */
#include "world/drama/CGLuaEvent.h"

#include "engine/Engine.h"
#include "host/lua/Callback.h"
#include "util/math/Stored.h"
#include "world/drama/WDrama.h"

#include <algorithm>

using namespace LuaInterface;
using namespace OmbraEngine;

constinit TypeInfo CGLuaEvent::Type{describe<CGLuaEvent, WEvent>("CGLuaEvent")};

// ---- Its values

CGLuaEvent::CGLuaEvent(const EventKind& kind) : m_kind(&kind) {
    // The type held by a key's default picks the type of its value: a class becomes a null
    // reference, a string_view an owned string.
    const auto valueOf = []<class V>(V initial) -> Value {
        if constexpr (std::same_as<V, TypeInfo*>)
            return Reference();
        else if constexpr (std::same_as<V, std::string_view>)
            return std::string(initial);
        else
            return initial;
    };
    for (const DataKey& key : kind.usedKeys()) m_values.push_back(std::visit(valueOf, key.initial));
}

std::vector<Field> CGLuaEvent::fieldsOf(const EventKind& kind, std::span<const Field> others) {
    // A loader is a plain function and can't capture its index, so there is one for each possible
    // place.
    constexpr auto loaders = []<std::size_t... I>(std::index_sequence<I...>) {
        return std::array{
            +[](void* owner, StoredValue& from) { Storing::ownerAt<CGLuaEvent>(owner).load(I, from); }...};
    }
    (std::make_index_sequence<EventKind::mostKeys>());

    std::vector<Field> all;
    // Until the others are added, all.size() is the index of the key: the third gets loaders[2],
    // which fills m_values[2].
    for (const DataKey& key : kind.usedKeys())
        all.push_back({key.storedName ? key.storedName : key.key, loaders[all.size()]});
    all.insert(all.end(), others.begin(), others.end());
    return all;
}

void CGLuaEvent::load(std::size_t index, StoredValue& from) {
    const auto read = [&]<class V>(V& value) {
        if constexpr (std::same_as<V, Reference>)
            value = from.reference(*std::get<TypeInfo*>(m_kind->keys[index].initial));
        else
            StoredForm<V>::read(value, from);
    };
    std::visit(read, m_values[index]);
}

std::size_t CGLuaEvent::indexOf(std::string_view key) const {
    const auto keys = m_kind->usedKeys();
    const auto found = std::ranges::find(keys, key, &DataKey::key);
    return found != keys.end() ? std::size_t(found - keys.begin()) : throw ArgumentException(key);
}

void CGLuaEvent::PushDataToLua(lua_State* L) {
    for (std::size_t i = 0; i < m_values.size(); ++i) {
        const DataKey& key = m_kind->keys[i];
        // onlyWhenSet belongs to references and wordFor to ints: std::get throws for a value of
        // another type.
        if (key.onlyWhenSet && !std::get<Reference>(m_values[i])) continue;
        if (key.wordFor)
            pushAll(L, key.wordFor(std::get<int>(m_values[i])));
        else
            std::visit([&](const auto& value) { pushAll(L, value); }, m_values[i]);
        lua_setfield(L, -2, key.key);
    }
}

// ---- Calling the scripts

void CGLuaEvent::AddEventToLua(lua_State* L) { pushAll(L, this); }

// With the table on top of the stack. Its metatable, or that of the globals, may have destroyed the drama.
void CGLuaEvent::call(lua_State* L, const char* function) {
    wLua::L->pushRequired(function);
    // The function has to lie below its four arguments: the table, the kind, the identity and the
    // event.
    lua_insert(L, -2);
    if (!drama()) return;
    pushAll(L, GetEventType(), drama()->identity());
    AddEventToLua(L);
    lua_call(L, 4, 0);
}

// A new table is kept before the call, in which the event may be released.
void CGLuaEvent::tellWithKeys(const char* function) {
    if (!drama() || !wLua::L) return;
    wLua::L->protect([&](lua_State* L) {
        m_run.table.hasValue() ? m_run.table.PushValue(L) : lua_newtable(L);
        PushDataToLua(L);
        if (!m_run.table.hasValue()) m_run.table = argument<LuaRegistryRef>(L, -1);
        call(L, function);
    });
}

void CGLuaEvent::tell(const char* function, const LuaRegistryRef& table) {
    if (!drama() || !table.hasValue()) return;
    wLua::L->protect([&](lua_State* L) {
        table.PushValue(L);
        call(L, function);
    });
}

void CGLuaEvent::tellWithTable(const char* function) { tell(function, m_run.table); }

// ---- Its life

void CGLuaEvent::OnStartImmediate() {
    if (m_kind->preloads) Preload();
}

void CGLuaEvent::Preload() { tellWithKeys("DramaEvent_Preload"); }

void CGLuaEvent::OnStart() {
    // Before the scripts are told, so that this doesn't overwrite what they do in
    // DramaEvent_Start.
    if (m_kind->timeKey) setSecondsLeft(value<float>(m_kind->timeKey));
    WEvent::OnStart();
    tellWithKeys("DramaEvent_Start");
}

bool CGLuaEvent::countDown() {
    using enum EventKind::Ends;
    if (m_kind->ends == ByScript || (m_kind->ends == AfterTime && !m_run.table.hasValue())) return false;
    // With 0.05 seconds left and a frame of 0.1, OnTime ends in this update. AfterTime goes down
    // to -0.05, returns false, and ends here in the next one.
    if (!(secondsLeft() > 0)) return m_kind->ends != OnTimeIfPositive;
    m_run.secondsLeft -= Engine::current().time.deltaTime;
    return secondsLeft() <= 0 && m_kind->ends != AfterTime;
}

void CGLuaEvent::OnUpdate() {
    if (countDown()) Finish();
}

void CGLuaEvent::OnFinish() {
    // Finishing again must not tell the scripts again.
    if (IsFinish()) return;
    WEvent::OnFinish();
    if (m_kind->releasesAtFinish) tellWithTable("DramaEvent_Release");
}

void CGLuaEvent::ReleaseResource() {
    WEvent::ReleaseResource();
    // The table leaves m_run before the call, so a second release, even from within the script,
    // finds none and tells nothing.
    tell("DramaEvent_Release", std::exchange(m_run.table, {}));
}

void CGLuaEvent::letGo() {
    WEvent::letGo();
    // Drops the table without a word to the scripts.
    m_run.table = {};
}
