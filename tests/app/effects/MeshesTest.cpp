/*
 * Plays small effects written as markup and checks the meshes their trail, line and decal
 * components build. Lua chunks play an effect, move it and answer with mesh data as text. Trails
 * and decals catch up with their node in a frame, so a frame is stepped between a move and its
 * check, while a line is rebuilt by its RepaintMesh call. Lua globals such as player, blade and
 * trail outlive their chunk, so the chunks of a test depend on their order.
 */
#include "tests/app/effects/EffectsFixture.h"

#include "effects/meshes/SimpleTrail.h"
#include "native/AutoMove.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

using EffectMeshesTest = EffectsFixture;

TEST_F(EffectMeshesTest, ATrailKeepsItsRecordsThroughItsGrowth) {
    addEffect(
        "blade",
        R"(<component class="SimpleTrail" capacity="0" time="0.36" minVertexDistance="0.5" width="2" material="steel"/>)",
        "<asset class='Material' as='steel' name='Steel'/>");
    warmUp("blade");
    // A quad takes 6 indices and a record 2 vertices, so n quads join n + 1 records and vertex 2 *
    // i + 1 starts record i. Vertices are relative to the effect, hence the added position.
    run(R"(player = play('blade') blade = player.mFx trail = blade:GetComponent('SimpleTrail')
           function swing(x) player.sceneNode.position = v3(x, 0, 0) end
           function way(of) -- where its records lie along x, the newest first
               of = of or blade
               local mesh, places = meshOf(of), {}
               for i = 0, #mesh.triangles / 6 do places[i + 1] = mesh.vertices[2 * i + 1].x + of.position.x end
               return text(unpack(places))
           end)");
    const auto expectWay = [&](const char* chunk, const char* way) {
        EXPECT_EQ(run(chunk), "");
        frame();
        EXPECT_EQ(run("return way()"), way) << chunk;
    };
    expectWay("swing(100)", "100 100");            // alone, however far from the origin
    expectWay("swing(100.2)", "100.2 100.2");      // too near
    expectWay("swing(100.5)", "100.5 100.19 100"); // from rest
    // The step of 1.5 is three times minVertexDistance and gets three records in between, where
    // the 0.5 before it got one. Even spacing would have put that one at 100.25, so 100.19 shows
    // the curve at work.
    expectWay("swing(102)", "102 101.51 101.09 100.76 100.5 100.19 100");
    // Seven records fill 14 vertices while the mesh has 16, so way() must go by the triangles and
    // not by the vertex count.
    check({{"local mesh = meshOf(blade) return text(mesh.vertices[2], mesh.uv[1], mesh.uv[14]), "
            "mesh.vertexCount, "
            "blade:GetComponent('MeshRenderer').sharedMaterial.name",
            "0,0,2 0,1 0.95,0, 16, Steel"}});
    expectWay("trail.maxInterpolationCount = -3 swing(110)", "110 102 101.51 101.09 100.76 100.5 100.19");
    // Without a curve the one record allowed in between lies at the plain middle, (110 + 118) / 2
    // = 114. The minimum distance of 0 doesn't raise the number above that maximum.
    expectWay("trail.maxInterpolationCount, trail.minVertexDistance, trail.curve = 1, 0, nil swing(118)",
              "118 114 110 102 101.51 101.09 100.76 100.5");
    // The head hasn't moved, so it lies on its newest record and 118 comes twice. The clone starts
    // with a single quad in a mesh of its own, without the records of its source.
    expectWay("clone = blade:Instantiate()", "118 118 114 110 102 101.51 101.09");
    check({{"return meshOf(clone) ~= meshOf(blade), #meshOf(clone).triangles", "true, 6"}});
    // A position that isn't a number must not outlast the play. way() still reads blade, so 7 7
    // also shows that the new play got the same instance back.
    run("swing(nan)");
    frame();
    expectWay("player:Stop() player = play('blade') swing(7)", "7 7");
    EXPECT_EQ(run(eachPair(SimpleTrail::Type, "node('t'):AddComponent('SimpleTrail')",
                           {.values = "material = trail.material, curve = AnimationCurve.Linear(0, 0, 1, 1), "
                                      "mesh = Mesh.Mesh()"})),
              "");
}

// Its ring has grown a little in the first one.
TEST_F(EffectMeshesTest, ATrailIsWholeInEachBlow) {
    addEffect("sword", "<component class='SimpleTrail' time='9'/>");
    warmUp("sword");
    for (const int moves : {5, 8, 8}) {
        run("player = play('sword')");
        for (int x = 1; x <= moves; ++x) {
            frame();
            run(fmt::format("player.sceneNode.position = v3({}, 0, 0)", x));
        }
        frame();
        // A move of one unit adds five quads, so 5 moves give 25 and 8 give 40; records left from
        // the blow before would raise the count. Stopping here frees the instance for the next
        // blow.
        EXPECT_EQ(run("local quads = #meshOf(player.mFx).triangles / 6 player:Stop() return quads"),
                  std::to_string(5 * moves));
    }
    EXPECT_FALSE(logged("Resize Error")) << testing::PrintToString(log);
}

TEST_F(EffectMeshesTest, ATrailBeginsWithAtMost10000Slots) {
    addEffect("comet", "<component class='SimpleTrail' capacity='20000'/>");
    warmUp("comet");
    run("play('comet')");
    EXPECT_EQ(SceneNode::Find("comet")->GetComponent<SimpleTrail>()->capacity, 10000);
    EXPECT_TRUE(logged("a capacity of 20000, which is cut to 10000"));
}

TEST_F(EffectMeshesTest, ALineBendsWithoutGapsAndMendsItsPieces) {
    addEffect("road", R"(<component class="LineMesh"/><child name="stray"/>)");
    addEffect(
        "broken",
        R"(<component class="LineMesh"><curvePoints><item divideCount="0"/><item/></curvePoints></component>)");
    addEffect(
        "endless",
        R"(<component class="LineMesh"><curvePoints><item divideCount="10001"/><item/></curvePoints></component>)");
    for (const char* name : {"road", "broken", "endless"}) warmUp(name);
    // Four points make one piece and three more make the next, so 7 points give 2 children, and
    // the stray child is gone. The straight piece needs one quad; the bent one takes 19, and its u
    // starts at 3, the length before it, so the texture runs on. Lists of one or two points leave
    // the curve as it is, hence 2 once the destroyed piece is made again, and 3 for a point count
    // of 4.
    check({
        {R"(road = play('road').mFx line = road:GetComponent('LineMesh')
            function piece(index) return meshOf(road.transform:Find('segment_' .. index)) end
            function paint(points) line:SetBezierPointList(points) line:RepaintMesh() return road.transform.childCount end
            return paint{v3()})",
         "0"},
        {"return paint{v3(), v3(0, 0, 1), v3(0, 0, 2), v3(0, 0, 3), v3(0, 0, 5), v3(1, 0, 6), v3(3, 0, 6)}",
         "2"},
        {"local mesh = piece(0) return text(unpack(mesh.vertices)), text(unpack(mesh.uv)), "
         "text(mesh.normals[1]), text(unpack(mesh.triangles))",
         "0.5,0,0 -0.5,0,0 -0.5,0,3 0.5,0,3, 0,0 0,1 3,1 3,0, 0,3,0, 0 1 2 0 2 3"},
        {"local mesh = piece(1) return mesh.vertexCount / 4, text(mesh.vertices[1], mesh.uv[1], "
         "mesh.vertices[76])",
         "19, 0.5,0,3 3,0 3.01,0,5.5"},
        {"SceneNode.DestroyImmediate(road.transform:Find('segment_0').sceneNode) return paint{v3()}, "
         "piece(0).vertexCount",
         "2, 4"},
        {"return paint{v3(), v3(), v3(0, 0, 2), v3(0, 0, 3)}, piece(0).vertexCount / 4",
         "1, 19"}, // a handle without a length
        {"line:SetCurvePointCount(1) line:SetCurvePointCount(4) return paint{v3(), v3()}", "3"},
        // The next borrower isn't left with the strip.
        {"local player = play('road') local line = player.mFx:GetComponent('LineMesh') "
         "line:SetCurvePointCount(2) line:RepaintMesh() player:Stop() player = play('road') "
         "return player.mFx.transform.childCount",
         "1"},
        {"play('broken').mFx:GetComponent('LineMesh'):RepaintMesh()", "divide number is invalid. divide : 0",
         error},
        {"play('endless').mFx:GetComponent('LineMesh'):RepaintMesh()",
         "divide number is invalid. divide : 10001", error},
    });
}

TEST_F(EffectMeshesTest, ADecalLiesOverALedge) {
    addEffect(
        "scorch",
        R"(<component class="MeshRenderer"/><component class="MeshFilter" sharedMesh="strip"/><component class="SimpleDecal"/>
        <child name="bare"><component class="MeshRenderer"/><component class="MeshFilter"/><component class="SimpleDecal"/></child>)",
        R"(<asset class="Mesh" as="strip"><vertices><item value="-1 0 0"/><item value="1 0 0"/><item value="3 0 0"/></vertices></asset>)");
    warmUp("scorch");
    // The tops lie at -0.5 + 1 = 0.5 for x from -2 to 0 and at -3 + 1 = -2 for x from 0 to 2. The
    // strip's third vertex, at x = 3, has nothing below it.
    run(R"(function block(center)
               local block = node('block', center) block.layer = LayerDef.Terrain
               block:AddComponent('BoxCollider').size = v3(2, 2, 2)
           end
           block(v3(-1, -0.5, 0)) block(v3(1, -3, 0))
           player = play('scorch')
           function shows(holder) return holder:GetComponent('MeshRenderer').enabled end)");
    check({{"return shows(player.mFx)", "false"}});
    frame();
    // A vertex goes to the ground below it plus 0.2, so 0.5 gives 0.7 and -2 gives -1.8; the one
    // without ground keeps its 0 and still gets the 0.2. A second play starts from y = 0 again, so
    // the shared strip itself wasn't bent.
    check(
        {{"return text(unpack(meshOf(player.mFx).vertices)), shows(player.mFx), shows(part(player, 'bare'))",
          "-1,0.7,0 1,-1.8,0 3,0.2,0, true, false"},
         {"return text(meshOf(play('scorch').mFx).vertices[1])", "-1,0,0"}});
}

TEST_F(EffectMeshesTest, ADecalOnTheMapStaysInItsBandAndIsDrawnTowardsItsNeighbours) {
    // From the top of the hill over its side to the meadow, whose height of 0 counts as none.
    addEffect(
        "scorch",
        R"(<component class="MeshFilter" sharedMesh="strip"/><component class="SimpleDecal" verticleOffset="0">
        <leftIDs><item value="1"/><item value="0"/><item value="99"/></leftIDs><rightIDs><item value="2"/></rightIDs></component>)",
        R"(<asset class="Mesh" as="strip"><vertices><item value="-9 0 0"/><item value="0 0 0"/><item value="60 0 0"/>
        <item value="-9 0 0"/></vertices></asset>)");
    run("SceneManager.SetActiveScene(SceneManager.CreateScene('meadow')) SimpleDecal.getHeightFromHeightmap "
        "= true");
    warmUp("scorch");
    const float side = AutoMove::exp_GetHeightMapHeight(-35, -44);
    // With the player 0.4 below the side, this puts the hill more than 1.4 above it, enough to
    // reach the upper end of the band.
    ASSERT_GT(AutoMove::exp_GetHeightMapHeight(-44, -44), side + 1);
    run(fmt::format("player = play('scorch') player.sceneNode.position = v3(-35, {} - 0.4, -44)", side));
    frame();
    // Vertex 3 is held at 1, the top of the band. Vertex 0 lies at the same place but has vertex 1
    // as its left neighbour, and ends halfway between them, (1 + 0.4) / 2 = 0.7. The index 99
    // points outside the mesh and must change nothing.
    check({{"return text(unpack(meshOf(player.mFx).vertices))", "-9,0.7,0 0,0.4,0 60,0,0 -9,1,0"}});
}

} // namespace
