/*
 * Checks which rectangle of a region list holds a moving point, and what region effects draw:
 * whole outlines for static effects, single cells near a host for dynamic ones. The tests keep
 * their state in Lua globals such as effect, border and body, so statements depend on those run
 * before them. Outlines are read from the meshes in C++, while cells are written out as text by
 * Lua helpers.
 */
#include "engine/graphics/Material.h"
#include "engine/rendering/MeshFilter.h"
#include "environment/regions/RegionList.h"
#include "tests/app/objects/ObjectsGame.h"

using namespace OmbraEngine;

namespace {

// Tick reports a change of rectangle, not of ID: the step to (2, 1) returns true though both
// rectangles carry ID 5. Upper edges lie outside, so (2, 2) falls through to ID 6 and (9, 2) to no
// region, which reads as -1.
TEST(RegionList, TheFirstRectangleThatHoldsThePointIsCurrent) {
    RegionList list;
    list.AddRegion(5, 0, 0, 2, 2);
    list.AddRegion(5, 2, 0, 4, 2);
    list.AddRegion(6, 0, 0, 9, 9);
    const struct {
        float x, y;
        bool changes;
        int id;
    } walk[]{{-1, 0, false, -1}, {0, 0, true, 5},  {1, 1, false, 5}, {2, 1, true, 5},
             {2, 2, true, 6},    {9, 2, true, -1}, {2, 9, false, -1}};
    for (const auto& [x, y, changes, id] : walk) {
        EXPECT_EQ(list.Tick(x, y), changes) << x << ", " << y;
        EXPECT_EQ(list.CurRegion(), id) << x << ", " << y;
    }
}

class RegionsTest : public ObjectsGame {
protected:
    RegionsTest() {
        const Ref<Material> material = make<Material>();
        material->setName("border");
        give("border", material.get());
        // These helpers look up effect and body when called, so a test must set both before its
        // first visit.
        run(R"(function cells()
                   local all = {}
                   for i = 0, effect.transform.childCount - 1 do
                       local cell = effect.transform:GetChild(i)
                       all[#all + 1] = text(cell.position, cell.forward)
                   end
                   see('[' .. table.concat(all, ' | ') .. ']')
               end
               function visit(x, z) body.position = v3(x, 0, z) wait(3) cells() end
               function cached() return SceneNode.Find('RegionEffectRoot').transform:Find('CacheDynamicEffectRoot').childCount end
               function cellMaterial() return effect.transform:GetChild(0):GetComponent('MeshRenderer').sharedMaterial end)");
    }

    // Of each piece the number of its segments, and x, z and u at its end.
    std::string outline(const std::string& shape, float height = 0) {
        std::string text = run("effect:SetShape" + shape);
        for (const Ref<SceneNode>& piece : SceneNode::Find("border")->transform()->children()) {
            const Mesh& mesh = *piece->GetComponent<MeshFilter>()->sharedMesh;
            const Vector3 top = mesh.vertices().back();
            EXPECT_EQ(top.y, height);
            // Vertices come in pairs, one pair more than there are segments, and two triangles
            // fill a segment: one segment has 4 vertices and 3 * (4 - 2) = 6 indices.
            EXPECT_EQ(mesh.triangles().size(), 3 * (mesh.vertices().size() - 2));
            // Adding 0 turns a negative zero into a plain one, which would otherwise print as -0.
            const auto rounded = [](float v) { return std::round(v * 100) / 100 + 0; };
            text += fmt::format("{}:{},{},{} ", mesh.vertexCount() / 2 - 1, rounded(top.x), rounded(top.z),
                                rounded(mesh.uv.back().x));
        }
        return text;
    }
};

TEST_F(RegionsTest, AStaticEffectDrawsItsOutlineInPieces) {
    ASSERT_EQ(run("former = SceneManager.CreateScene('former') SceneManager.SetActiveScene(former) "
                  "effect = RegionEffect.RegisterEffect(border)"),
              "");
    // The sides are 6, 4, 6 and 4 long, 20 in all, so u ends at 6/20 = 0.3, then 10/20, 16/20 and
    // 1.
    EXPECT_EQ(outline("{shapeType = 1, center = v3(10, 0, 0), length = 6, width = 4, height = 2}", 2),
              "1:13,-2,0.3 1:13,2,0.5 1:7,2,0.8 1:7,-2,1 ");
    EXPECT_EQ(outline("{shapeType = 2, radius = 2, precision = 10}"),
              "9:-2,0,0.25 9:0,2,0.5 9:2,0,0.75 9:0,-2,1 ");
    // The precision is an angle in degrees: 360 / 65 is about 5.5, and six segments are drawn, in
    // three pieces of two.
    EXPECT_EQ(outline("{shapeType = 2, radius = 1, precision = 65}"),
              "2:-0.87,0.5,0.33 2:0.87,0.5,0.67 2:0,-1,1 ");
    // Both vertices coincide, so the perimeter is zero, and u must stay 0 instead of coming from a
    // division by zero.
    EXPECT_EQ(outline("{shapeType = 3, vertices = {v3(), v3()}}"), "1:0,0,0 1:0,0,0 ");
    // The polygon closes itself: sides of 3, 4 and 5 put u at 3/12, 7/12 and 1.
    const std::string triangle = "1:3,0,0.25 1:3,4,0.58 1:0,0,1 ";
    EXPECT_EQ(outline("{shapeType = 3, vertices = {v3(), v3(3, 0, 0), v3(3, 0, 4)}}"), triangle);
    check({
        {"effect:SetShape{shapeType = 2, radius = 1}", "precision of 0.01", error},
        {"effect:SetShape{shapeType = 3, vertices = {v3()}}", "two vertices", error},
        {"effect:SetShape(5)", "table expected", error},
        {"RegionEffect.RegisterEffect(nil)", "NullReference", error},
    });
    // A shape type of 4 raises no error and draws nothing new; the refused calls before it have
    // left the triangle alone too.
    EXPECT_EQ(outline("{shapeType = 4}"), triangle);
    check({
        {"edge = effect.transform:Find('edge_2'):GetComponent('MeshRenderer') effect:SetVisible(false) "
         "return edge.enabled, edge.sharedMaterial == border, edge.sceneNode.layer",
         "false, true, 15"},
        {"effect:ClearShapes() return effect.transform.childCount", "0"},
    });
    // It outlives the map on which it was registered, but not the game.
    run("SceneManager.UnloadScene(former)");
    frame();
    EXPECT_EQ(outline("{shapeType = 3, vertices = {v3(), v3()}}"), "1:0,0,0 1:0,0,0 ");
    restart();
    frame();
    EXPECT_FALSE(SceneNode::Find("RegionEffectRoot"));
}

TEST_F(RegionsTest, AShapeGoesWithTheMapThatWasActiveWhenItWasSet) {
    engine.scenes.addToBuild("maps/hills.scene", [] {});
    const auto seen = [&] { // a frame later, of the band and of the cell
        frame();
        return run("return band.transform.childCount, near.transform.childCount, "
                   "SceneNode.Find('edge_0') ~= nil, SceneNode.Find('dynamic_effect') ~= nil");
    };
    const std::string both = "4, 1, true, true", none = "0, 0, false, false";
    run(R"(function enter(name) SceneManager.SetActiveScene(SceneManager.CreateScene(name)) end
           function draw()
               band:SetShape{shapeType = 1, length = 8, width = 4}
               near:SetShape{shapeType = 2, radius = 5}
           end
           band, near = RegionEffect.RegisterEffect(border, false), RegionEffect.RegisterEffect(border, true)
           object(0, 0, 0, true)
           SceneNode.DontDestroyOnLoad(body)
           enter 'lake' draw())");
    tell("visit(6, 0)");
    EXPECT_EQ(seen(), both);

    run("enter 'wood'"); // both maps are there
    EXPECT_EQ(seen(), both);
    run("SceneManager.UnloadScene(SceneManager.GetSceneByName('lake'))");
    EXPECT_EQ(seen(), none);
    // Moving the host near the old circle must not bring a cell back, since the shape went with
    // its map.
    tell("visit(0, 6)");
    EXPECT_EQ(seen(), none);

    // Drawn for the new map while the old one goes.
    run("enter 'moor' SceneManager.UnloadScene(SceneManager.GetSceneByName('wood')) draw()");
    tell("visit(6, 0)");
    EXPECT_EQ(seen(), both);
    run("SceneManager.LoadScene('hills')");
    EXPECT_EQ(seen(), none);
    run("draw()");
    tell("visit(0, 6)");
    EXPECT_EQ(seen(), both);
}

// A hidden effect does not follow the host: its cell stays at x = 5 while the host goes to x = 4.
TEST_F(RegionsTest, CellsFollowTheHostAlongABorder) {
    run("effect = RegionEffect.RegisterEffect(border, true) object(0, 0, 0, true)");
    // The stories share one effect, so the polygon of the third still serves the fourth and fifth.
    // The point (19, -4) lies 1 away from two sides and gets two cells. With the circle, the old
    // cell stays put while the host is 3 away at (0, 8), and goes at 4.5. At (-1, -1) the polygon
    // shows none, although its corner is 1.41 away, because the host is beyond the ends of both
    // nearby sides.
    stories({
        {"effect:SetShape{shapeType = 1, center = v3(10, 0, 0), length = 20, width = 10} "
         "visit(10, -3.5) visit(19, -4) visit(21, 0) visit(10, 0) see(cached())",
         "[10,1.5,-5 0,0,1]; [19,1.5,-5 0,0,1 | 20,1.5,-4 -1,0,0]; [20,1.5,0 -1,0,0]; []; 2"},
        {"effect:SetShape{shapeType = 2, radius = 5} visit(6, 0) visit(0, 8) visit(0, 9.5)",
         "[5,1.5,0 -1,0,0]; [5,1.5,0 -1,0,0]; []"},
        {"effect:SetShape{shapeType = 3, vertices = {v3(0, 9, 0), v3(10, 9, 0), v3(0, 9, 10)}} "
         "visit(5, -1) visit(6, 0) visit(-1, -1)",
         "[5,1.5,0 0,0,-1]; [6,1.5,0 0,0,-1]; []"},
        {"visit(5, -1) see(cellMaterial():GetFloat('_VisibleRadius')) visit(-1, -1) "
         "border:SetFloat('_UVLength', 3) border:SetFloat('_HexagonOuterRadius', 0.5) visit(5, -1) "
         "effect:SetEffectScale(2) see(cellMaterial():GetFloat('_VisibleRadius'), cellMaterial() == border, "
         "meshOf(effect.transform:GetChild(0)).vertices[3])",
         "[5,1.5,0 0,0,-1]; 0; []; [5,1.5,0 0,0,-1]; 3 false 1,1,0"},
        {"effect:SetVisible(false) visit(4, -1) see(effect.transform:GetChild(0).sceneNode.activeSelf) "
         "effect:SetVisible(true)",
         "[5,1.5,0 0,0,-1]; false"},
    });
    expectQuietLog();
    // The polygon is still set here. A scale of 0 and a destroyed cell are logged, yet the effect
    // goes on and shows a cell at x = 3. Clearing the shapes also empties the cache, and
    // registering after the root was destroyed makes a working effect again.
    stories({
        {"effect:SetEffectScale(0) destroy(effect.transform:GetChild(0).sceneNode) visit(3, -1)",
         "[3,1.5,0 0,0,-1]"},
        {"effect:ClearShapes() visit(5, -1) see(cached())", "[]; 0"},
        {"destroy(SceneNode.Find('RegionEffectRoot')) effect = RegionEffect.RegisterEffect(border, true) "
         "effect:SetShape{shapeType = 2, radius = 5} visit(6, 0)",
         "[5,1.5,0 -1,0,0]"},
    });
    expectLogged({"Region effect radius cannot be set as negative or zero!",
                  "region effect mesh renderer is destroyed!"});
}

} // namespace
