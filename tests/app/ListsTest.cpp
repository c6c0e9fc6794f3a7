#include "app/Lists.h"

#include <gtest/gtest.h>

#include <set>

using namespace LuaInterface;

namespace {

// Lists are merged by keeping the lines of both sides, and a class that is listed twice loses its global.
TEST(Lists, NothingStandsThereTwice) {
    const std::set<std::string_view> onPurpose{"OmbraStandardAssets.CinematicEffects.TevBloom+Settings",
                                               "TestNamespace.TestReflection"};
    std::set<std::string_view> names;
    for (const Module* module : Lists::modules()) {
        for (const ClassTable& table : module->classes) {
            const std::string_view name = table.type.fullName;
            EXPECT_TRUE(names.insert(name).second || onPurpose.contains(name)) << name;
            std::set<std::string_view> members;
            for (const Row& row : table.rows)
                EXPECT_TRUE(members.insert(row.name).second) << name << ": " << row.name;
        }
        for (const EnumTable& table : module->enums)
            EXPECT_TRUE(names.insert(shortNameOf(table.fullName)).second) << table.fullName;
    }
    const auto stored = Lists::storedClasses();
    EXPECT_EQ(std::set(stored.begin(), stored.end()).size(), stored.size());
}

TEST(Lists, EveryBoundMemberCanTellItsTypes) {
    for (const Module* module : Lists::modules())
        for (const ClassTable& table : module->classes)
            for (const Row& row : table.rows) {
                if (!row.shape) continue;
                for (const auto& parameter : row.shape->parameters)
                    EXPECT_FALSE(parameter.type().fullName.empty()) << row.name;
                if (row.shape->result) {
                    EXPECT_FALSE(row.shape->result().fullName.empty()) << row.name;
                }
            }
}

} // namespace
