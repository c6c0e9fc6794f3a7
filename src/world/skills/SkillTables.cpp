/*
 * Reads the skill files into maps of records by ID. load() goes through the files in a fixed
 * order; for each, skillFile() parses the XML, SkillElement turns attributes into typed values,
 * and the read functions build the records. Errors take two ways: text that can't be read as its
 * type throws with the file and element named, while a repeated ID is logged and either skipped or
 * ends the load, depending on the file.
 */
#include "world/skills/SkillTables.h"

#include "engine/Log.h"
#include "files/AFileWrapper.h"
#include "host/XmlElement.h"
#include "util/StringUtility.h"

#include <fmt/format.h>

using OmbraEngine::Log;

namespace {

// An element of a skill file. An attribute that it lacks reads as 0, false or no text.
struct SkillElement {
    const char* path;
    pugi::xml_node node;

    // Without a tag it takes the child elements of whatever name. Comments and text between them
    // are passed over. The path goes along, so that an error further down can still name the file.
    std::vector<SkillElement> children(std::string_view tag = {}) const {
        std::vector<SkillElement> found;
        for (const pugi::xml_node child : node)
            if (child.type() == pugi::node_element && (tag.empty() || tag == child.name()))
                found.push_back({path, child});
        return found;
    }

    // Tells an attribute that is there but empty, which gives an empty string, from one that is
    // lacking, which gives none.
    std::optional<std::string> text(const std::string& name) const {
        if (const pugi::xml_attribute attribute = node.attribute(name.c_str())) return attribute.value();
        return {};
    }
    template <class V = std::int32_t> V integer(const std::string& name) const {
        // Also makes enums, by a plain cast: "412" read as e_Perform_Type2 is MoveDodgeBreak. A
        // number that the enum has no name for passes as well.
        return V(read(name, strToInt));
    }
    float number(const std::string& name) const { return read(name, strToFloat); }
    bool flag(const std::string& name) const { return read(name, toFlag); }
    // Takes three attributes: "Pos" is read from Pos_x, Pos_y and Pos_z, and one that is lacking
    // leaves its axis at 0.
    OmbraEngine::Vector3 vector(const std::string& name) const {
        return {number(name + "_x"), number(name + "_y"), number(name + "_z")};
    }

    // Upper and lower case are alike, so "True" is true. Another word, such as "1", gives none,
    // and read() makes that an exception.
    static std::optional<bool> toFlag(std::string_view text) {
        const std::string word = StringUtility::BetterToLower(std::string(text));
        if (word == "true" || word == "false") return word == "true";
        return {};
    }
    // Only a lacking attribute falls back to the zero value. One that is there has to parse, or
    // the exception names the file, the tag, the element's ID and the text.
    template <class V> V read(const std::string& name, std::optional<V> (*parse)(std::string_view)) const {
        const pugi::xml_attribute attribute = node.attribute(name.c_str());
        if (!attribute) return {};
        if (const std::optional<V> value = parse(attribute.value())) return *value;
        throw FormatException(fmt::format(R"({}: <{} ID="{}"> has a bad {}: "{}")", path, node.name(),
                                          node.attribute("ID").value(), name, attribute.value()));
    }
};

// The parser's message doesn't know the file, so the path is put before it. Reading happens
// outside of the try, and its errors pass as they are.
Ref<XmlElement> skillFile(const char* path) {
    const std::string text = AFileWrapper::af_ReadAllText(path);
    try {
        return XmlElement::Parse(text);
    } catch (const FormatException& failure) {
        throw FormatException(fmt::format("{}: {}", path, failure.what()));
    }
}

// The attributes that stages of skills and of sub-objects have in common; the two readers below
// add their own.
Ref<KZPerform> readAnyPerform(const SkillElement& element) {
    Ref<KZPerform> perform = make<KZPerform>();
    perform->performType = element.integer<e_Perform_Type>("Type");
    perform->ID = element.integer("ID");
    perform->HitGfxID = element.integer("HitGfx");
    perform->HitSfxID = element.integer("HitSfx");
    return perform;
}

Ref<KZPerform> readPerform(const SkillElement& element) {
    Ref<KZPerform> perform = readAnyPerform(element);
    perform->Type2 = element.integer<e_Perform_Type2>("PerformType");
    perform->AnmName = element.text("AnmName");
    // Slots count from 0, attributes from 1: SkillGfxID1 goes to slot 0 and SkillGfxID4 to slot 3.
    for (std::size_t i = 0; i < KZPerform::FxIDNum; ++i) {
        perform->SkillGfxIDs[i] = element.integer(fmt::format("SkillGfxID{}", i + 1));
        perform->SkillSfxIDs[i] = element.integer(fmt::format("SkillSfxID{}", i + 1));
    }
    perform->AttackType = element.integer<EXP_ATTACK_TYPE>("AttackType");
    perform->MoveType = element.integer<SkillMoveType>("MoveType");
    perform->MoveBeginTime = element.number("MoveBeginTime");
    perform->JumpRaiseTimeRatio = element.number("JumpRaiseTimeRatio");
    perform->JumpHeight = element.number("JumpHeight");
    return perform;
}

// Uses slot 0 for the start effect and slot 1 for its own. The other slots stay 0, and the sounds,
// the animation and the movement keep their defaults.
Ref<KZPerform> readSubObjectPerform(const SkillElement& element) {
    Ref<KZPerform> perform = readAnyPerform(element);
    perform->SkillGfxIDs[0] = element.integer("StartGfxID");
    perform->SkillGfxIDs[1] = element.integer("GfxID");
    return perform;
}

Ref<KZSkillGfx> readGfx(const SkillElement& element) {
    Ref<KZSkillGfx> gfx = make<KZSkillGfx>();
    gfx->ID = element.integer("ID");
    if (const auto path = element.text("FilePath")) gfx->FilePath = StringUtility::UnifyPath(*path);
    gfx->BornTime = element.number("Time");
    gfx->RefBone = element.text("RefBone");
    gfx->Pos = element.vector("Pos");
    gfx->Rot = element.vector("Rot");
    gfx->RotToCastDir = element.flag("RotToCastDir");
    gfx->AsChild = element.flag("AsChild");
    gfx->SkillTargetPos = element.flag("SkillTargetPos");
    gfx->AnmScope = element.flag("AnmScope");
    gfx->GfxScale = element.number("GfxScale");
    gfx->PlayOnMount = element.flag("PlayOnMount");
    gfx->GfxType = element.integer("GfxType");
    gfx->useRaceScale = element.flag("useRaceScale");
    gfx->useModelScale = element.flag("useModelScale");
    return gfx;
}

} // namespace

// The first false ends the load: a repeated effect ID means that the sub-object file isn't read at
// all.
bool SkillTables::load() {
    loadSkills("Configs/SkillData_1.xml");
    loadSkills("Configs/SkillData_2.xml");
    if (!loadGfx("Configs/SkillGfxData.xml")) {
        Log::error("Failed to load skill gfx data");
        return false;
    }
    if (!loadSubObjectSkills("Configs/SubObjectSkillData_1.xml")) {
        Log::error("Failed to load subobject skill data");
        return false;
    }
    return true;
}

void SkillTables::loadSkills(const char* path) {
    const Ref<XmlElement> root = skillFile(path);
    for (const SkillElement& element : SkillElement{path, root->node}.children()) {
        const Ref<KZSkill> skill = make<KZSkill>();
        skill->ID = element.integer("ID");
        // The first skill with an ID wins, also across the two files, as both fill the same map.
        // The later one is left out with its stages, and the load goes on.
        if (SkillMap.contains(skill->ID)) {
            Log::error(fmt::format("Failed to add skill, duplicated ID: {}", skill->ID));
            continue;
        }
        skill->skillType = element.integer<e_Skill_Type>("Type");
        skill->Name = element.text("Name");
        // Goes into the map before its stages are read, so a bad stage that throws leaves the
        // skill there with the stages before it.
        SkillMap.emplace(skill->ID, skill);
        for (const SkillElement& stage : element.children("Perform")) {
            const std::int32_t id = stage.integer("ID");
            // The first stage with an ID wins here too. A later skill that names ID 7 again shares
            // the record already made, and the attributes of its own element aren't even parsed.
            if (!PerformMap.contains(id)) PerformMap.emplace(id, readPerform(stage));
            skill->PerformList.push_back(PerformMap[id]);
            ++skill->PerformCount;
        }
    }
}

bool SkillTables::loadGfx(const char* path) {
    const Ref<XmlElement> root = skillFile(path);
    for (const SkillElement& element : SkillElement{path, root->node}.children()) {
        const std::int32_t id = element.integer("ID");
        // Other than with skills, a repeated ID ends the load here; the effects before it stay.
        if (SkillGfxMap.contains(id)) {
            Log::warning(fmt::format("Failed to add existed skill gfx, ID: {}", id));
            return false;
        }
        SkillGfxMap.emplace(id, readGfx(element));
    }
    return true;
}

bool SkillTables::loadSubObjectSkills(const char* path) {
    const Ref<XmlElement> root = skillFile(path);
    for (const SkillElement& element : SkillElement{path, root->node}.children()) {
        const Ref<KZSubObjSkill> skill = make<KZSubObjSkill>();
        skill->ID = element.integer("ID");
        if (SubObjectSkillMap.contains(skill->ID)) {
            Log::warning(fmt::format("Duplicated subobject skill ID: {}", skill->ID));
            return false;
        }
        for (const SkillElement& stage : element.children("Perform")) {
            const Ref<KZPerform> perform = readSubObjectPerform(stage);
            skill->PerformList.push_back(perform);
            // Of two stages with one ID the last stands in the map, while each skill keeps the
            // record made from its own element.
            SubObjectPerformMap[perform->ID] = perform;
        }
        // Goes in after its stages, so one that throws leaves the skill out, though the stages
        // before it are already in their map.
        SubObjectSkillMap.emplace(skill->ID, skill);
    }
    return true;
}
