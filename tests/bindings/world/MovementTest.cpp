/*
 * Runs short Lua scripts against the engine, physics and world bindings and compares what they
 * return, or the error they raise, with expected text. The fixture mounts the sample assets, picks
 * a map and builds four box colliders for the height, cast and push checks; the walking and map
 * cast checks go by the map instead. The rows of one table share a Lua state and a scene, so a
 * global, a mask or a moved box carries over to the rows below it.
 */
#include "bindings/engine/module.h"
#include "bindings/engine/physics/module.h"
#include "bindings/world/module.h"
#include "gameutil/GameUtil.h"
#include "native/AutoMove.h"
#include "native/PackFs.h"
#include "tests/support/LuaTest.h"

using OrvelMobile::PackFs;

namespace {

class MovementTest
    : public LuaTest<Bindings::engineModule, Bindings::enginePhysicsModule, Bindings::worldModule> {
protected:
    MovementTest() {
        GameUtil::Register(LuaInterface::wLua::L->L());
        PackFs::shared().initLayer(0, "sample/assets", true);
        AutoMove::useMapOf("meadow");
        // A box reaches half its size to each side of its centre: the ground's top is at y 0, the
        // ledge spans y 2 to 4, the wall's near face is at z 5 and the pond's top is at 0.5. To
        // make results comparable as text, near rounds numbers to two decimals, turns a vector
        // into '(x y z)' by calling itself and replaces an object by its name.
        EXPECT_EQ(run(R"(
            U, down, huge = KZUtilityForLua, v3(0, -1, 0), 1/0
            function box(name, center, size, layer)
                local node = SceneNode.SceneNode(name)
                node.position, node.layer = center, layer
                node:AddComponent('BoxCollider').size = size
                return node
            end
            local function round(x) return math.floor(x * 100 + 0.5) / 100 end
            function near(...)
                local all = {...}
                for i, v in ipairs(all) do
                    if type(v) == 'number' then all[i] = round(v) end
                    if type(v) == 'table' then all[i] = '(' .. table.concat({near(v.x, v.y, v.z)}, ' ') .. ')' end
                    if type(v) == 'userdata' then all[i] = v.name end
                end
                return unpack(all)
            end
            ground, ledge = box('ground', v3(0, -1, 0), v3(100, 2, 100), 8), box('ledge', v3(10, 3, 0), v3(4, 2, 4), 9)
            wall, pond = box('wall', v3(0, 2, 6), v3(9, 4, 2), 9), box('pond', v3(-10, 0, 0), v3(6, 1, 6), 4))"),
                  "");
    }
    ~MovementTest() override { PackFs::shared().removeLayers(); }
};

TEST_F(MovementTest, SupportHeights) {
    run("function height(x, y, z, reference) return GameUtil.GetSupportPlaneHeight(reference, v3(x, y, z)) "
        "end");
    // Where the mask or the place leaves nothing to hit, the height is -1. With a reference node
    // both the point and the result are in its space: (1, 5, 0) on the ledge at (200, 6, 0) is
    // (201, 11, 0), the top there is 7, and 7 - 6 gives 1. Mask 2^8 admits layer 8 alone, so the
    // pond on layer 4 is passed through.
    check({
        {"KZUtility.SupportPlaneRaycastMask = 0 return height(0, 5, 0)", "-1"},
        {"KZUtility.SupportPlaneRaycastMask = -1 return KZUtility.SupportPlaneRaycastMask, height(0, 5, 0), "
         "height(10, 9, 0), height(10, 1, 0), height(-10, 1, 0), height(500, 5, 0), height(10, -0.1, 0)",
         "-1, 0, 4, 0, 0.5, -1, 0"},
        {"ledge.position = v3(200, 6, 0) return height(10, 9, 0), height(200, 0, 0), height(1, 5, 0, ledge)",
         "0, 7, 1"},
        {"KZUtility.SupportPlaneRaycastMask = 2^8 return height(-10, 1, 0)", "0"},
        {"GameUtil.GetSupportPlaneHeight(nil, 3)", "table expected", error},
    });
}

// In the push rows the probe's long side along z sinks 0.3 into the ground and 0.4 into the wall;
// the pushes add up to (0, 0.3, -0.4), of length 0.5. Turned along x it clears the wall. The row
// that destroys the wall must stay last, as it takes the boat below it along.
TEST_F(MovementTest, Casts) {
    // The boat is turned by -90 degrees and doubled in size, so its local (0.5, 0, 0) is world (0,
    // 2, 1) and its x axis points along z. The sphere of radius 1 travels 3 world units to the
    // wall, but the hit point, 5 units from the boat, comes back as 2.5: points are scaled, radius
    // and distance are not.
    check({
        {"return near(U.Raycast(nil, v3(10, 9, 1), down, 20, -1, true))",
         "true, 5, (0 1 0), (10 4 1), 9, ledge"},
        {"return near(U.RaycastRawVec(nil, v3(10, 9, 1), down, 20, 2^8))", "true, 9, 0, 1, 0, 10, 0, 1, 8"},
        {"return near(U.RaycastSimple(nil, v3(10, 9, 1), down, huge, -1, 1))", "true, 5, ledge"},
        {"return U.Raycast(nil, v3(10, 9, 1), down, 4, -1, true)", "false"},
        {"return near(U.SphereCast(nil, v3(0, 2, 0), 1, v3(0, 0, 1), 20, -1))",
         "true, 4, (0 0 -1), (0 2 5), 9"},
        {"boat = SceneNode.SceneNode('boat') boat.position = v3(0, 2, 0) boat.eulerAngles = v3(0, -90, 0) "
         "boat.localScale = v3(2, 2, 2) return near(U.SphereCastRawVec(boat, v3(0.5), 1, v3(1), 20, -1, "
         "true))",
         "true, 3, -1, 0, 0, 2.5, 0, 0, 9, wall"},
        {"return U.CheckSphere(boat, v3(2), 1.01, -1, 0), U.CheckSphere(boat, v3(2), 0.99, -1, 0)",
         "true, false"},
        {"pond:GetComponent('Collider').isTrigger = true local at = v3(-10, 1, 0) "
         "return U.CheckSphere(nil, at, 0.6, -1, 0), U.CheckSphere(nil, at, 0.6, -1, 1), U.CheckSphere(nil, "
         "at, 0.6, -1, 2)",
         "true, false, true"},
        {"probe = box('probe', v3(0, 20, 0), v3(1, 1, 3), 0):GetComponent('Collider') "
         "function push(at, facing) return near(U.OverlapSpherePenetration(nil, probe, at, facing, 2, -1, "
         "0)) end "
         "return push(v3(0, 20, 0), v3(1))",
         "(0 0 0), 0"},
        {"return push(v3(0, 0.2, 3.9), v3(0, 0, 1))", "(0 0.6 -0.8), 0.5"},
        {"return push(v3(0, 0.2, 3.9), v3(1, 0, 0))", "(0 1 0), 0.3"},
        {"U.OverlapSpherePenetration(nil, nil, v3(), v3(), 1, -1, 0)", "Collider", error},
        {"U.Raycast(nil, v3(), down, 'far', 1)", "number expected", error},
        {"boat.parent = wall SceneNode.DestroyImmediate(wall) U.Raycast(boat, v3(), down, 1, 1)", "destroyed",
         error},
    });
}

// The pond reaches from (-8, 8) to (8, 24), and its plank lies at z from 16 to 17.
TEST_F(MovementTest, WalksOverTheMeadow) {
    run("wide, thin = GameUtil.CheckLinePointAvailable, GameUtil.CheckLinePointAvailableInThinMode "
        "arc, dips = GameUtil.CheckArcPointAvailable, GameUtil.CheckLineCrossTerrainHeightMap");
    // Points lie half a unit apart: 9.5 is the last one on the way to x 10, and 7.5 the last
    // before the pond's edge at z 8. The plank, one unit wide, carries the thin check but not the
    // wide one. The first arc has radius 12 and clears the pond's corners, about 11.3 from its
    // centre; the last one bulges to about z 14.2, into the pond. NaN, infinite and huge input
    // must still get an answer.
    check({
        {"return wide(v3(0, 7, 0), v3(10, 0, 0))", "true, 9.5, 0"},
        {"return wide(v3(0, 0, 0), v3(0, 0, 30))", "false, 0, 7.5"},
        {"return thin(v3(-12, 0, 16.5), v3(12, 0, 16.5))", "true, 11.5, 16.5"},
        {"return wide(v3(-12, 0, 16.5), v3(12, 0, 16.5))", "false, -8, 16.5"},
        {"return wide(v3(0, 0, 12), v3(0, 0, 30))", "false, 0, 12"},
        {"return wide(v3(0, 0, 12), v3(0, 0, 12.9))", "true, 0, 12"},
        {"return thin(v3(), v3(1e30, 0, 0))", "false, 63.5, 0"},
        {"return (thin(v3(), v3(0/0))), (wide(v3(), v3(huge))), arc(v3(), v3(0/0), v3(1)), arc(v3(), v3(5), "
         "v3(huge))",
         "false, false, false, false"},
        {"return arc(v3(-12, 0, 16), v3(0, 0, 28), v3(0, 0, 16)), arc(v3(-12, 0, 16), v3(12, 0, 16), v3(0, "
         "0, 16)), "
         "arc(v3(-12, 0, 12), v3(12, 0, 12), v3(0, 0, -20))",
         "true, true, false"},
        {"return dips(v3(-64, 5, -44), v3(0, 5, -44)), dips(v3(-64, 9, -44), v3(0, 9, -44)), "
         "dips(v3(0, -5, 0), v3(0, -5, 0.4))",
         "true, false, false"},
        {"return dips(v3(-500, 5, -44), v3(1e30, 5, -44)), dips(v3(0, 1, 0), v3(1e30, 1, 0)), "
         "dips(v3(0, 1, 0), v3(0, 1e30, 0)), dips(v3(0, 1, 0), v3(1e30, -2, 0))",
         "true, false, false, true"},
        {"thin(v3(), 1)", "CheckLinePointAvailableInThinMode: param 2 must be vector3"},
    });
}

TEST_F(MovementTest, MapCasts) {
    run("function cast(x, z, dx, dz, far) return near(U.MovemapCast(v3(x, 3, z), v3(dx, 0, dz), far)) end");
    // The pond's edges and the map's border at 64 and -64 both stop a cast. A diagonal one from
    // (-1.5, 6.5) covers 1.5 on each axis to reach (0, 8), which makes 2.12. A range that ends
    // right on an edge still hits, and a start on the edge or within the pond hits at distance 0.
    check({
        {"return cast(0.5, 0.5, 1, 1, 5)", "false"},
        {"return cast(0.5, 0.5, 0, 1, 30)", "true, 7.5, (0 0 -1), (0.5 3 8)"},
        {"return cast(0.5, 30, 0, -1, 30)", "true, 6, (0 0 1), (0.5 3 24)"},
        {"return cast(20.5, 15.5, -1, 0, 30)", "true, 12.5, (1 0 0), (8 3 15.5)"},
        {"return cast(8, 15.5, -1, 0, 30)",
         "true, 0, (1 0 0), (8 3 15.5)"}, // from where the last one stopped
        {"return cast(0.5, 0.5, 0, 1, 7.5)", "true, 7.5, (0 0 -1), (0.5 3 8)"},
        {"return cast(0.5, 12.5, 0, 0, 0)", "true, 0, (0 0 -1), (0.5 3 12.5)"},
        {"return cast(-1.5, 6.5, 1, 1, 9)", "true, 2.12, (0 0 -1), (0 3 8)"}, // at a corner
        {"return cast(-9.5, 13.5, 1, 1, 9)", "true, 2.12, (-1 0 0), (-8 3 15)"},
        {"return cast(0, 30, 0, -1, 30)", "true, 6, (0 0 1), (0 3 24)"},     // along a line
        {"return cast(6, 30, -1, -1, 30)", "true, 8.49, (0 0 1), (0 3 24)"}, // from corner to corner
        {"return cast(-6, 30, 1, -1, 30)", "true, 8.49, (0 0 1), (0 3 24)"},
        {"return cast(0.5, 0.5, 1, 0, 2^25)", "true, 63.5, (-1 0 0), (64 3 0.5)"},
        {"return cast(0.5, 0.5, -1, 0, huge)", "true, 64.5, (1 0 0), (-64 3 0.5)"},
        {"return cast(0.5, 0.5, 1, 0, 0/0)", "true, 0, (0 0 -1), (0.5 3 0.5)"},
    });
}

TEST_F(MovementTest, AnglesAndPolygons) {
    // The factor is clamped: 350 to 10 is a turn of 20, and a factor of 2 still stops at 370.
    // Opposite vectors have no unique plane to turn in, so the slerp settles on a perpendicular
    // one. The hook polygon has a notch whose tip is at (2, 1), which leaves (2, 3) outside
    // although it lies within the outline's bounds; y is ignored.
    check({
        {"return near(U.DeltaAngle(350, 10), U.DeltaAngle(180, 0), U.DeltaRadAngle(0.5, 6.5), "
         "U.LerpAngle(350, 10, 2))",
         "20, 180, -0.28, 370"},
        {"return near(U.LerpAngles(v3(350, 10, 0), v3(10, 350, 90), 0.5), U.expand_Vector3Angle(1, 0, 0, 1, "
         "1, 0))",
         "(360 0 45), 45"},
        {"return near(U.Vector3Slerp(v3(1), v3(0, 0, 3), 0.5), U.Vector3Slerp(v3(), v3(2), 0.5), "
         "U.Vector3Slerp(v3(0, 1), v3(0, -1), 0.5))",
         "(1.41 0 1.41), (1 0 0), (0 0 1)"},
        {"return near(U.LerpDir(v3(-1, 0, 1), v3(-5, 0, -5), 0.5), U.LerpDir(v3(), v3(0, 0, 2), 0.2), "
         "U.SmoothLerpDir(v3(3), v3(), 1, 2, 1))",
         "(-1 0 0), (0 0 1), (1 0 0)"},
        {"return near(U.SmoothLerpDirRawVec(v3(1), v3(0, 1, 0), 1, 2, 1))", "0.71, 0.71, 0"},
        {"local hook = {v3(0, 0, 0), v3(4, 0, 0), v3(4, 0, 4), v3(2, 0, 1), v3(0, 0, 4)} "
         "return U.IsInsidePolygon(v3(3, 9, 1), hook), U.IsInsidePolygon(v3(2, 0, 3), hook), "
         "U.IsInsidePolygon(v3(-1, 0, 1), hook), U.IsInsidePolygon(v3(), {})",
         "true, false, false, false"},
    });
}

} // namespace
