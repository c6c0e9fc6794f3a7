/*
 * Checks that UV2ShareManager::Load gives a target its lightmap slot, scale and parent. One
 * manager is loaded four times with different slots to count from, while a listener counts the
 * errors logged.
 */
#include "environment/map/UV2ShareManager.h"

#include "engine/Engine.h"

#include <gtest/gtest.h>

using namespace OmbraEngine;

namespace {

TEST(UV2ShareManager, GathersItsTargetsAndCountsFromTheFirstSlotThatItKnows) {
    Engine engine;
    SceneNode& piece = *SceneNode::Create();
    auto& manager = *piece.AddComponent<UV2ShareManager>();
    auto& target = *SceneNode::Create()->AddComponent<MeshRenderer>();
    target.setEnabled(false);
    const Ref<UV2ShareManager::UV2Data> entry = make<UV2ShareManager::UV2Data>();
    entry->targetObj = &target;
    entry->lightmapIndex = 2;
    entry->lightmapScaleOffset = {0.5f, 0.5f, 0, 0.25f};
    // The null entry and the one without a target must be passed over.
    manager.data = {nullptr, make<UV2ShareManager::UV2Data>(), entry};
    const auto slotAfter = [&](int start) {
        manager.Load(start);
        return target.lightmapIndex;
    };

    int errors = 0;
    const auto listening =
        Log::received().add([&](const LogEntry& line) { errors += line.type == LogType::Error; });
    // A start of -2 leaves the base to the manager: 0 when it has neither, 10 from the terrain,
    // and 20 from the renderer, which goes before the terrain. A start of 5 is taken as it is, 5 +
    // 2 = 7.
    EXPECT_EQ(slotAfter(-2), 2);
    manager.index0Terrain = piece.AddComponent<Terrain>();
    manager.index0Terrain->lightmapIndex = 10;
    EXPECT_EQ(slotAfter(-2), 12);
    manager.index0Renderer = piece.AddComponent<MeshRenderer>();
    manager.index0Renderer->lightmapIndex = 20;
    EXPECT_EQ(slotAfter(-2), 22);
    EXPECT_EQ(slotAfter(5), 7);
    Log::received().remove(listening);

    EXPECT_EQ(errors, 1);
    EXPECT_TRUE(target.enabled());
    EXPECT_EQ(target.lightmapScaleOffset, entry->lightmapScaleOffset);
    // The fourth load has put the target below the piece's fourth child, so earlier roots stay in
    // place.
    EXPECT_EQ(target.transform()->parent(), piece.transform()->GetChild(3));
    EXPECT_EQ(target.transform()->parent()->name(), "UV2BatchRoot0");
}

} // namespace
