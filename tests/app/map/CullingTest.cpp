/*
 * Moves a camera through a map with a house and a cave and checks which renderers the areas leave
 * on, before and after the map is batched. `seenFrom` and `seenAfter` change something, play a
 * frame and list what is visible, while `parents` shows which batch node each object ended up in.
 * Batching takes objects away from the nodes their areas were set up with, so many tests batch
 * first and then walk the camera again. Names are listed in a fixed order, which lets plain
 * strings be compared.
 */
#include "engine/rendering/MeshFilter.h"
#include "environment/grass/InteractiveGrassManager.h"
#include "environment/map/CullingAreaManager.h"
#include "environment/map/StaticBatching.h"
#include "tests/app/map/MapGame.h"

using namespace OmbraEngine;

namespace {

class Culling : public MapGame {
protected:
    // A destroyed object drops out of the list just as a hidden one does, because `find` is tested
    // before its renderer is used.
    std::string seenAfter(std::string_view change) {
        return afterFrame(change, "return each('bed wall tiles bat rock', function(name) "
                                  "return find(name) and rendererOf(name).enabled and name end)");
    }
    std::string seenFrom(float x, float z) {
        return seenAfter(fmt::format("eye.position = v3({}, 0, {})", x, z));
    }
    // Missing nodes are skipped, so after a destruction the list is shorter and its words move to
    // the left.
    std::string parents() {
        return run("return each('bed tree wall tiles bat rock dense', function(name) return find(name) and "
                   "find(name).parent.name end)");
    }
};

TEST_F(Culling, TheCameraGoesIntoAHouseAndOnIntoACave) {
    EXPECT_EQ(seenFrom(0, 0), "wall tiles rock");
    EXPECT_EQ(seenFrom(10, 4.9f),
              "bed wall"); // the trigger is turned and stretched, and its centre is neither
    EXPECT_EQ(seenFrom(11.1f, 1), "wall tiles rock");
    EXPECT_EQ(seenFrom(22, 2), "tiles bat rock"); // on an edge

    // The camera stays in the cave, so nothing is applied again and the bed remains on. Marking
    // the areas dirty is what hides it.
    EXPECT_EQ(seenAfter("rendererOf('bed').enabled = true destroy(find('bat'))"), "bed tiles rock");
    EXPECT_EQ(
        seenAfter("KZDebug.Instance:SetSuppressLog(false) CullingAreaManager.Instance:SetAllAreaDirty()"),
        "tiles rock");
    EXPECT_TRUE(logged("HideArea: house") && logged("ShowArea: cave"));
    // Without its collider the cave can't contain the camera, and the view is that from outside,
    // though the camera hasn't moved.
    EXPECT_EQ(seenAfter("destroy(find('cave'):GetComponent('BoxCollider'))"), "wall tiles rock");
}

TEST_F(Culling, AnAreaUnregistersItselfAndNoOther) {
    run("second = find('house'):Instantiate()");
    expectLog({"Register culling area has same name: house."});
    // The copy registered under the same name; its end must not take the first house with it.
    EXPECT_EQ(seenAfter("destroy(second) eye.position = v3(10, 0, 1)"), "bed wall");
    // Renamed, the house must still find its own entry. It then leaves its renderers as they are:
    // the tiles stay hidden, while the rock, which the house kept out of sight, returns.
    EXPECT_EQ(seenAfter("find('house').name = 'ruin' find('ruin'):SetActive(false)"), "bed wall rock");
}

TEST_F(Culling, WhatOneAreaShowsAndAnotherHidesIsShown) {
    CullingArea& cave = componentOf<CullingArea>("cave");
    // The roof is now hidden by both areas, each while the camera is in it. From the house, the
    // cave shows the tiles and the house hides them, and showing wins.
    cave.AddHiddenObject(SceneNode::Find("roof"));
    // Needed after a change to the lists, so that the area's renderers match them.
    cave.InitRenderers();
    EXPECT_EQ(seenFrom(10, 1), "bed wall tiles");
    EXPECT_FALSE(CullingAreaManager::Instance().IsAreaTriggered(cave));

    run("destroy(find('bat'))");
    // Called directly with its first inner object already destroyed: the gap is logged by index
    // and the rest of the call goes on.
    cave.ShowArea();
    EXPECT_FALSE(SceneNode::Find("roof"));
    expectLog({"Culling area cave has null innderObj at index 0"});
}

TEST_F(Culling, ABatchedMapKeepsItsAreas) {
    // Moves the map off the origin, which shows whether world positions survive the new parents.
    // The camera positions further down lie 1 further along z for the same reason.
    run("map:Translate(v3(0, 0, 1))");
    const Vector3 bed = SceneNode::Find("bed")->transform()->position();
    EXPECT_EQ(reportsAfter("GameUtil.StaticBatching(map, report)"), "true");
    EXPECT_EQ(parents(), "Batch0 Batch0 Batch1 Batch1 cave cave village");
    EXPECT_EQ(SceneNode::Find("bed")->transform()->position(), bed);
    // The batch node hangs below the moved map yet sits at the world's origin.
    check({
        {"return find('Batch1').parent == map, find('Batch1').position, find('tree').activeSelf",
         "true, Vector3(0, 0, 0), true"},
        {"return rendererOf('tree').isPartOfStaticBatch, rendererOf('tree').sharedMaterial == "
         "rendererOf('bed').sharedMaterial",
         "true, true"},
    });
    const Bounds crown = componentOf<MeshFilter>("tree").sharedMesh->bounds();
    EXPECT_EQ(crown, (Bounds{{-1, 0, 0}, {3, 2, 1}})) << crown.ToString();

    // Switching the house off and on makes it register again, now that its bed and wall are no
    // longer below it.
    run("find('house'):SetActive(false) find('house'):SetActive(true)");
    EXPECT_EQ(seenFrom(10, 2), "bed wall");
    EXPECT_EQ(seenFrom(20, 1), "tiles bat rock");
}

// Also of a map that is batched before it is shown, or hidden for a while afterwards.
TEST_F(Culling, HousesKeepWhatHasTheSameNameInEachAndShareTheirYard) {
    // The first chunk batches a map that is inactive, the second one that is shown; both must end
    // alike.
    for (const char* batched : {"map:SetActive(false) GameUtil.StaticBatching(map, report)",
                                "GameUtil.StaticBatching(map, report)"}) {
        // Both houses hold a bed, a wall and tiles, so `things` keeps the nodes themselves under
        // distinct keys. `pairs` has no fixed order, hence the sort before joining.
        run(R"(destroy(map) map = template:Instantiate() destroy(map:GetComponent('MeshRenderer'))
               barn = find('house'):Instantiate() barn.name = 'barn'
               barn.parent, barn.position = map, v3(30, 0, 0)
               yard = find('bed'):Instantiate() yard.name, yard.parent = 'yard', map
               things = {yard = yard}
               for _, name in ipairs{'bed', 'wall', 'tiles'} do
                   things[name], things['barn ' .. name] = find(name), barn:FindChildRecursively(name)
               end
               function seen()
                   local names = {}
                   for name, thing in pairs(things) do
                       names[#names + 1] = thing:GetComponent('MeshRenderer').enabled and name or nil
                   end
                   table.sort(names)
                   return table.concat(names, ', ')
               end)");
        expectLog({"Register culling area has same name: house."}); // until the barn has its own
        // The yard is an outer object of both houses, so it has to stay visible from inside either
        // one.
        for (const char* house : {"house", "barn"})
            componentOf<CullingArea>(house).AddOuterObject(SceneNode::Find("yard"));

        EXPECT_EQ(reportsAfter(batched), "true");
        run("map:SetActive(false) map:SetActive(true)");
        // At x = 10 the camera is in the house: its bed shows and its tiles don't, while the barn
        // keeps its tiles and loses its wall. At 30 the roles are swapped, and at 0 neither bed is
        // seen.
        for (const auto& [x, seen] : {std::pair{10, "barn tiles, bed, wall, yard"},
                                      {30, "barn bed, barn wall, tiles, yard"},
                                      {0, "barn tiles, barn wall, tiles, wall, yard"}})
            EXPECT_EQ(afterFrame(fmt::format("eye.position = v3({}, 0, 1)", x), "return seen()"), seen)
                << batched;
    }
}

TEST_F(Culling, WhatJoinsAnAreaIsListedOnceAndInItsOrder) {
    const auto listed = [&] {
        std::string names;
        // Goes through the three lists by pointer to member, with a bar after each, so an object
        // in the wrong list shows up as well.
        for (const auto list : {&CullingArea::innerObjs, &CullingArea::outerObjs, &CullingArea::hiddenObjs}) {
            for (const Weak<SceneNode>& node : componentOf<CullingArea>("house").*list)
                names += node->name().value_or("") + " ";
            names += "| ";
        }
        return names;
    };
    // Adds a second `bed`, so the list must tell nodes apart by identity and not by name.
    run("for _, name in ipairs{'shelf', 'bed', 'lamp'} do "
        "local twin = find('bed'):Instantiate() twin.name = name twin.parent = find('furniture') end");
    // The second pass batches what is batched already. It must add no node again and keep the
    // order of the first.
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(reportsAfter("GameUtil.StaticBatching(map, report)"), "true");
        EXPECT_EQ(listed(), "furniture bed shelf bed lamp | walls wall | roof tiles | ");
    }
}

TEST_F(Culling, BatchingWakesNothingOfAnInactiveMap) {
    run("former = map template:SetActive(false) map = template:Instantiate() find('sparse').parent = "
        "find('bed')");
    run("destroy(map:GetComponent('MeshRenderer'))"); // a node with a renderer would be switched on
    EXPECT_EQ(reportsAfter("GameUtil.StaticBatching(map, report)"), "true");
    EXPECT_EQ(parents(), "Batch0 Batch0 Batch1 Batch1 cave cave village");
    // The former map goes first, since its own grass would otherwise be in the list too.
    run("destroy(former)");
    EXPECT_TRUE(InteractiveGrassManager::grasses().empty());

    run("map:SetActive(true)"); // its areas know what has moved
    EXPECT_EQ(seenFrom(10, 1), "bed wall");
    EXPECT_EQ(seenFrom(20, 1), "tiles bat rock");
}

TEST_F(Culling, WhatLiesBelowAnotherOfItsBatchMovesToo) {
    // The tiles start below the wall and share its batch. They must end directly under `Batch1`
    // instead of staying with the wall.
    EXPECT_EQ(reportsAfter("find('tiles').parent = find('wall') GameUtil.StaticBatching(map, report)"),
              "true");
    EXPECT_EQ(parents(), "Batch0 Batch0 Batch1 Batch1 cave cave village");
}

TEST_F(Culling, WhatWakesInABatchMayDestroyItselfAndTheRestOfIt) {
    // `wake` does nothing until `hidden` is set, so the setup itself destroys nothing. Batching
    // then moves the bed out of its inactive parent, which wakes it in the middle of the work, and
    // both members of that batch vanish.
    run(R"(local function wake() if hidden then destroy(find('tree')) destroy(find('bed')) end end
           GameUtil.AddKZObjectComponent({OnMoveStyleChange = wake, SetDistToHost = wake}, find('bed'), false)
           find('furniture'):SetActive(false)
           hidden = true)");
    EXPECT_EQ(reportsAfter("GameUtil.StaticBatching(map, report)"), "true");
    EXPECT_EQ(parents(), "Batch1 Batch1 cave cave village");
}

TEST_F(Culling, BatchingAlwaysReports) {
    // The map is destroyed in the same chunk, right after the request: the report still comes,
    // with false.
    EXPECT_EQ(reportsAfter("GameUtil.StaticBatching(map, report) destroy(map) map = nil"), "false");
    check({
        {"GameUtil.StaticBatching(eye)", "function", error},
        {"GameUtil.StaticBatching(nil, report)", "Lua traceback:", error},
    });

    // The village has two batches, a step each.
    const auto reportsWith = [&](int stepsBefore, std::string_view change) {
        run("destroy(map) map = template:Instantiate()");
        std::vector<bool> reports;
        // Driven by hand, so a change can be run between two steps. `reports` collects each call,
        // which makes a double report fail as surely as a missing one.
        TaskRoutine batching = KZOmbraHelper::StaticBatching(
            SceneNode::Find("village"), [&](bool succeeded) { reports.push_back(succeeded); });
        for (int step = 1; batching.step(); ++step)
            if (step == stepsBefore) run(change);
        return reports;
    };
    // With the wall gone the tiles are alone in their batch, so they stay below the roof, and the
    // whole still counts as a success.
    EXPECT_EQ(reportsWith(1, "destroy(find('wall'))"), std::vector{true});
    EXPECT_EQ(parents(), "Batch0 Batch0 roof cave cave village");
    // Destroyed after the first or the second step, the map gives a single false.
    for (const int steps : {1, 2})
        EXPECT_EQ(reportsWith(steps, "destroy(map) map = nil"), std::vector{false});
}

} // namespace
