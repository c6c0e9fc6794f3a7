#pragma once

#include "host/tasks/WaitHandle.h"
#include "world/skills/SkillTables.h"

#include <memory>
#include <mutex>

// The game's skill tables. A load makes new ones aside and then puts them in place whole, also when it has
// failed half way; until then a look-up sees the old ones. One that misses warns, and gives null.
class KZSkillManager final : public Object {
public:
    static TypeInfo Type;
    TypeInfo& type() const override { return Type; }

    bool Init();
    Ref<WaitHandle> InitAsync(); // on another thread; the handle is set whatever became of the load

    Ref<KZSkill> GetSkill(int iSkillID) const;
    Ref<KZPerform> GetPerform(int iPerfromID) const;
    bool HasSkillGfx(int iGfxID) const { return tables()->SkillGfxMap.contains(iGfxID); }
    Ref<KZSkillGfx> GetSkillGfx(int iGfxID) const;      // 0 stands for none
    Ref<KZSubObjSkill> GetSubObjectSkill(int id) const; // likewise
    Ref<KZPerform> GetSubObjectPerform(int iPerfromID) const;

private:
    using Tables = std::shared_ptr<const SkillTables>;
    Tables tables() const;
    void putInPlace(Tables tables);

    mutable std::mutex m_lock;
    Tables m_tables = std::make_shared<SkillTables>();
};
