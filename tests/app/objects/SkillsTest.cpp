/*
 * Writes small XML tables, loads them through a skill manager driven from Lua, and checks the
 * records, the log and the outcome of bad input. The fixture writes a first set of files and
 * creates the manager but loads nothing; a test calls Init or InitAsync, and may then overwrite a
 * file and load again. Lua globals carry records from one check to the next.
 */
#include "tests/app/objects/ObjectsGame.h"
#include "tests/support/Pairs.h"
#include "world/skills/KZSkillMoveJumpInfo.h"
#include "world/skills/SkillTables.h"

namespace {

class SkillsThreads : public ObjectsGame {
protected:
    SkillsThreads() {
        file("SkillData_1", R"(
            <!-- a comment is no skill -->
            <Skill ID="1" Type="3" Name="Leap">
              <Perform ID="10" Type="2" PerformType="411" AnmName="leap" SkillGfxID1="5" SkillGfxID4="8" SkillSfxID2="6"
                       AttackType="12" HitGfx="3" HitSfx="4" MoveType="2" MoveBeginTime="0.25" JumpRaiseTimeRatio="0.5"
                       JumpHeight="2"/>
              <Note ID="99"/><Perform ID="11"/>
            </Skill>)");
        // The repeated skill 1 is dropped together with its perform 12, while skill 2 shares the
        // perform 10 already read, so HitGfx stays 3 and not 77.
        file("SkillData_2",
             R"(<Any ID="2"><Perform ID="10" HitGfx="77"/></Any><Skill ID="1"><Perform ID="12"/></Skill>)");
        // The path comes out in lower case with forward slashes, TRUE, True and true all count as
        // true, and the absent Pos_y becomes 0.
        file("SkillGfxData",
             R"(<Gfx ID="5" FilePath="Arts\Fx\Leap.X" Time="0.5" RefBone="hand" Pos_x="1" Pos_z="3" Rot_y="90"
            RotToCastDir="TRUE" AsChild="false" AnmScope="True" GfxScale="2" GfxType="4" useModelScale="true"/>)");
        file("SubObjectSkillData_1",
             R"(<Sub ID="7"><Perform ID="70" StartGfxID="1" GfxID="2" HitSfx="9"/><Perform ID="70"/></Sub>)");
        run("skills = KZSkillManager.KZSkillManager()");
    }
    void file(const std::string& name, const std::string& children) {
        write("assets/Configs/" + name + ".xml", "<root>" + children + "</root>");
    }
};

TEST_F(SkillsThreads, TheFilesBecomeRecords) {
    // Lua lists start at 1 but GetPerform counts from 0, so PerformList[2] is perform 11 and
    // GetPerform(2) is past the end. After the refused list {p, 5}, GetPerformCount gives 1 while
    // PerformCount keeps the 2 from loading.
    check({
        {"return skills:HasSkillGfx(5), skills:Init(), skills:HasSkillGfx(5)", "false, true, true"},
        {"s = skills:GetSkill(1) p = s:GetPerform(0) return s.Type, s.Name, s.PerformCount, "
         "s.PerformList[2].AnmName",
         "3, Leap, 2, nil"},
        {"return p.Type, p.Type2, p.AnmName, p.AttackType, p.HitGfxID, p.HitSfxID, p.MoveType, "
         "p.MoveBeginTime, "
         "p.JumpRaiseTimeRatio, p.JumpHeight, p.SkillSfxIDs[2], p:get_skill_gfx_ids()",
         "2, 411, leap, 12, 3, 4, 2, 0.25, 0.5, 2, 6, 5, 0, 0, 8"},
        {"return p == skills:GetSkill(2):GetPerform(0), p == skills:GetPerform(10), skills:GetPerform(12), "
         "s:GetPerform(2)",
         "true, true, nil, nil"},
        {"g = skills:GetSkillGfx(5) return g.FilePath, g.BornTime, g.RefBone, text(g.Pos, g.Rot), "
         "g.RotToCastDir, g.AsChild, "
         "g.SkillTargetPos, g.AnmScope, g.GfxScale, g.GfxType, g.useRaceScale, g.useModelScale",
         "arts/fx/leap.x, 0.5, hand, 1,0,3 0,90,0, true, false, false, true, 2, 4, false, true"},
        {"local all = skills:GetSubObjectSkill(7).PerformList "
         "return all[2] == skills:GetSubObjectPerform(70), all[1].HitSfxID, all[1]:get_skill_gfx_ids()",
         "true, 9, 1, 2, 0, 0"},
        {"return pcall(s.set_PerformList, s, {p, 5}), s:GetPerformCount(), s.PerformCount", "false, 1, 2"},
        {"p.SkillGfxIDs = {1, 2} p:get_skill_gfx_ids()", "fewer than four", error},
    });
    expectLogged({"Failed to add skill, duplicated ID: 1", "Failed to get perform, ID: 12\nLua traceback:",
                  "Failed to get perform, skill ID: 1, perform index: 2"});
    // An ID of 0 yields nil without a log entry, unlike the unknown perform 12 before.
    check({{"return skills:GetSkillGfx(0), skills:GetSubObjectSkill(0)", "nil, nil"}});
    expectQuietLog();

    const auto pairs = [&](const TypeInfo& type, std::string_view values = {}) {
        return run(eachPair(type, fmt::format("ReflectionUtils.NewInstance('{}')", type.fullName),
                            {.values = values}));
    };
    EXPECT_EQ(pairs(KZPerform::Type, "SkillGfxIDs = {1}, SkillSfxIDs = {2}"), "");
    EXPECT_EQ(pairs(KZSkill::Type, "PerformList = {p}"), "");
    EXPECT_EQ(pairs(KZSkillGfx::Type), "");
    EXPECT_EQ(pairs(KZSkillMoveJumpInfo::Type), "");
}

TEST_F(SkillsThreads, ALoadThatFailsLeavesWhatItHadRead) {
    file("SubObjectSkillData_1", "<Sub ID='7'/><Sub ID='7'/>");
    // Init answers false, yet the record read before the duplicate stays available.
    check({{"return skills:Init(), skills:GetSubObjectSkill(7).ID", "false, 7"}});
    expectLogged({"Duplicated subobject skill ID: 7", "Failed to load subobject skill data"});

    file("SkillGfxData", "<Gfx ID='6'/><Gfx ID='6'/><Gfx ID='8'/>");
    // WaitOne tells that the load has ended, not that it succeeded. Reading stops at the second 6,
    // so 8 is missing, and 5 went with the old table.
    check({{"return skills:InitAsync():WaitOne(), skills:HasSkillGfx(5), skills:HasSkillGfx(6), "
            "skills:HasSkillGfx(8)",
            "true, false, true, false"}});
    frame();
    expectLogged({"Failed to add existed skill gfx, ID: 6", "Failed to load skill gfx data",
                  "KZSkillManager Init (Async) failed"});

    file("SkillData_2", "<Skill ID='3'><Perform ID='30' JumpHeight='1,5'/></Skill>");
    // A number that cannot be parsed makes Init raise an error instead of returning false. By then
    // skill 1 from the first file is in and the old gfx 6 is gone.
    check({
        {"skills:Init()", R"(Configs/SkillData_2.xml: <Perform ID="30"> has a bad JumpHeight: "1,5")", error},
        {"return skills:GetSkill(1).Name, skills:HasSkillGfx(6)", "Leap, false"},
    });
    file("SkillData_1", "<broken");
    // In an asynchronous load the broken file raises nothing in Lua; its message is expected in
    // the log after a frame.
    check({{"return skills:InitAsync():WaitOne(), skills:GetSkill(1)", "true, nil"}});
    frame();
    expectLogged({"Configs/SkillData_1.xml: "});
}

TEST_F(SkillsThreads, LookUpsGoOnDuringALoadAndAStopMayComeInTheMiddle) {
    run("skills:Init() old = skills:GetSkill(1)");
    std::string many;
    // These 2900 skills make the load long enough for look-ups to overlap with it.
    for (int id = 100; id < 3000; ++id)
        many += fmt::format("<Skill ID='{0}'><Perform ID='{0}'/></Skill>", id);
    file("SkillData_2", many);
    // The skill is fetched before the other look-ups, so once it is the new one, skill 2999 must
    // be there as well; tables published half filled would fail the assertion. The old record
    // stays readable after its replacement.
    check({{R"(local done = skills:InitAsync()
               repeat
                   local skill = skills:GetSkill(1)
                   assert(skill.PerformCount == 2 and skills:HasSkillGfx(5))
                   assert(skill == old or skills:GetSkill(2999))
               until skill ~= old
               return done:WaitOne(), old.Name)",
            "true, Leap"}});
    run("for _ = 1, 3 do skills:InitAsync() end");
    // Nothing waits for the three loads just started, and a new manager must still load completely
    // afterwards.
    restart();
    check({{"skills = KZSkillManager.KZSkillManager() return skills:InitAsync():WaitOne(), "
            "skills:GetSkill(2999).ID",
            "true, 2999"}});
}

} // namespace
