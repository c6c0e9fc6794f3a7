/*
 * Loads the skill tables and looks records up in them. A load fills a fresh set without holding
 * the lock and swaps it in at the end. A look-up takes a shared pointer to the current set under
 * the lock and searches after releasing it, so a reload can't free the tables under it.
 */
#include "world/skills/KZSkillManager.h"

#include "host/GamePart.h"
#include "host/lua/BaseFunctions.h"
#include "host/lua/LuaState.h"
#include "util/ThreadPool.h"

#include <fmt/format.h>

using LuaInterface::wLua;
using OmbraEngine::Log;

constinit TypeInfo KZSkillManager::Type{describe<KZSkillManager, Object>("KZSkillManager")};

namespace {

// A stop waits for the running load and drops the others: the game's files go with it.
struct SkillLoader {
    // The pool is made when the first load asks for it.
    ThreadPool& worker() { return *(pool ? pool : pool = std::make_unique<ThreadPool>(&Log::exception)); }
    std::unique_ptr<ThreadPool> pool;
};

enum class Complaint { Plain, WithTraceback };

// Adds the Lua traceback only when there is a Lua state; without one the warning is just the text.
template <class Record>
Ref<Record> lookUp(const SkillTables::Map<Record>& map, int id, std::string_view what, Complaint complaint) {
    if (const auto found = map.find(id); found != map.end()) return found->second;
    std::string text = fmt::format("Failed to get {}, ID: {}", what, id);
    if (complaint == Complaint::WithTraceback && wLua::L)
        text += '\n' + LuaInterface::LuaStatic::GetTraceBack(wLua::L->L(), "Lua traceback:");
    Log::warning(text);
    return nullptr;
}

} // namespace

bool KZSkillManager::Init() {
    struct Load {
        KZSkillManager& manager;
        std::shared_ptr<SkillTables> tables = std::make_shared<SkillTables>();
        // Runs on each way out of Init, also when load() throws, which is how half-read tables
        // still get in place.
        ~Load() { manager.putInPlace(std::move(tables)); }
    } load{*this};
    return load.tables->load();
}

Ref<WaitHandle> KZSkillManager::InitAsync() {
    const Ref<WaitHandle> done = make<WaitHandle>();
    // The task has its own references to the manager and the handle, so neither depends on the
    // caller keeping his.
    gamePart<SkillLoader>().worker().AddTask([manager = Ref(this), done] {
        OmbraEngine::guarded("while the skills are loaded", [&] {
            if (!manager->Init()) Log::error("KZSkillManager Init (Async) failed");
        });
        // Comes after the guarded part, so that a failed load releases the waiters too.
        done->Set();
    });
    return done;
}

KZSkillManager::Tables KZSkillManager::tables() const {
    const std::lock_guard lock(m_lock);
    return m_tables;
}

void KZSkillManager::putInPlace(Tables tables) { // the old ones are freed outside of the lock
    // After the swap the parameter holds the old tables, and it outlives this local guard.
    const std::lock_guard lock(m_lock);
    m_tables.swap(tables);
}

Ref<KZSkill> KZSkillManager::GetSkill(int iSkillID) const {
    // The temporary pointer lasts until the look-up has returned; from then on the Ref keeps the
    // record.
    return lookUp(tables()->SkillMap, iSkillID, "skill", Complaint::WithTraceback);
}

Ref<KZPerform> KZSkillManager::GetPerform(int iPerfromID) const {
    return lookUp(tables()->PerformMap, iPerfromID, "perform", Complaint::WithTraceback);
}

Ref<KZSkillGfx> KZSkillManager::GetSkillGfx(int iGfxID) const {
    // 0 is answered before the look-up, so it logs no warning.
    return iGfxID == 0 ? nullptr : lookUp(tables()->SkillGfxMap, iGfxID, "skill gfx", Complaint::Plain);
}

Ref<KZSubObjSkill> KZSkillManager::GetSubObjectSkill(int id) const {
    return id == 0 ? nullptr : lookUp(tables()->SubObjectSkillMap, id, "subobject skill", Complaint::Plain);
}

Ref<KZPerform> KZSkillManager::GetSubObjectPerform(int iPerfromID) const {
    return lookUp(tables()->SubObjectPerformMap, iPerfromID, "subobject perform", Complaint::WithTraceback);
}
