/*
 * Checks the tables that bind C++ types to Lua for duplicates and for members without type names,
 * then builds each stored class for real. The first two tests only walk the rows of the modules.
 * The last one loads a small bundle per class, so it needs the Lua fixture and its log.
 */
#include "app/Lists.h"

#include "tests/support/Bundle.h"
#include "tests/support/LuaTest.h"

#include <fmt/format.h>

#include <set>

using namespace LuaInterface;

namespace {

// Lists are merged by keeping the lines of both sides, and a class that is listed twice loses its global.
TEST(Lists, NothingStandsThereTwice) {
    std::set<std::string_view> names;
    for (const Module* module : Lists::modules()) {
        for (const ClassTable& table : module->classes) {
            const std::string_view name = table.type.fullName;
            // The insert runs first, so the one class that may be listed twice is still entered in
            // the set.
            EXPECT_TRUE(names.insert(name).second || name == "TestNamespace.TestReflection") << name;
            std::set<std::string_view> members;
            for (const Row& row : table.rows)
                EXPECT_TRUE(members.insert(row.name).second) << name << ": " << row.name;
        }
        // Enums go into the same set as the classes, but by their short names, so an enum also
        // fails if its short name equals the full name of a class.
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
                // Rows without a shape have no types to tell, and a shape may lack a result.
                if (!row.shape) continue;
                for (const auto& parameter : row.shape->parameters)
                    EXPECT_FALSE(parameter.type().fullName.empty()) << row.name;
                if (row.shape->result) {
                    EXPECT_FALSE(row.shape->result().fullName.empty()) << row.name;
                }
            }
}

using StoredClassesTest = LuaTest<>;

TEST_F(StoredClassesTest, EachIsMadeFromABundleAndEachComponentIsCloned) {
    using namespace OmbraEngine;
    const std::vector<TypeInfo*> all = Lists::storedClasses();
    for (const TypeInfo* type : all) {
        SCOPED_TRACE(type->fullName);
        // A component cannot be an asset by itself, so it is wrapped in an inactive SceneNode and
        // looked up on a clone of that.
        const bool isComponent = type->is(Component::Type);
        const std::string asset =
            isComponent ? fmt::format("<asset class='SceneNode' active='0'><component class='{}'/></asset>",
                                      type->fullName)
                        : fmt::format("<asset class='{}'/>", type->fullName);
        const TestBundle bundle("<bundle name='one'>" + asset + "</bundle>", all);
        ASSERT_EQ(bundle.assets.size(), 1u) << testing::PrintToString(log);
        if (isComponent)
            EXPECT_TRUE(bundle.clone()->GetComponent(*type));
        else
            EXPECT_EQ(&bundle.assets[0]->type(), type);
        // The next pass loads another bundle that is also named 'one', so this one goes first.
        bundle.bundle->Unload(true);
    }
    EXPECT_EQ(log, std::vector<std::string>());
}

} // namespace
