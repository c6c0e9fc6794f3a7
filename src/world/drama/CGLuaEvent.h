#pragma once

#include "host/lua/LuaRegistryRef.h"
#include "world/drama/EventKind.h"
#include "world/drama/WEvent.h"

// An event whose work the scripts do. Their globals DramaEvent_Preload, _Start, _Update and _Release get its
// table, the name of its kind, the drama's identity and the event. The table stays the same until the event
// is released, so they can keep their own things in it. Without a drama they hear nothing.
class CGLuaEvent : public WDE::WEvent {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    std::string_view GetEventType() const override { return m_kind->name; }
    bool takesCamera() const override { return m_kind->takesCamera; }
    bool waitsForPlayer() const override { return m_kind->waitsForPlayer; }
    void ReleaseResource() override;

protected:
    using Reference = Weak<Object>;
    explicit CGLuaEvent(const EventKind& kind);

    // The stored fields of a kind: those behind its keys, and these.
    static std::vector<Field> fieldsOf(const EventKind& kind, std::span<const Field> others = {});
    template <class V> const V& value(std::string_view key) const {
        return std::get<V>(m_values[indexOf(key)]);
    }
    template <class V> void setValue(std::string_view key, V value) {
        m_values[indexOf(key)] = std::move(value);
    }

    void Preload() override;
    void OnStartImmediate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnFinish() override;
    void letGo() override;

    virtual void PushDataToLua(lua_State* L); // into the table on top of the stack
    void AddEventToLua(lua_State* L);
    void tellWithTable(const char* function); // if it has one

    float secondsLeft() const { return m_run.secondsLeft; }
    void setSecondsLeft(float seconds) { m_run.secondsLeft = seconds; }
    bool countDown(); // by this frame; whether that ends it

private:
    using Value =
        std::variant<bool, int, float, std::string, OmbraEngine::Vector3, OmbraEngine::Color, Reference>;
    struct Run {
        LuaInterface::LuaRegistryRef table;
        float secondsLeft = 0;
    };

    std::size_t indexOf(std::string_view key) const;
    void load(std::size_t index, StoredValue& from);
    void tellWithKeys(const char* function);
    void tell(const char* function, const LuaInterface::LuaRegistryRef& table);
    void call(lua_State* L, const char* function);

    const EventKind* m_kind;
    std::vector<Value> m_values; // one for each key
    NotCopied<Run> m_run;
};
