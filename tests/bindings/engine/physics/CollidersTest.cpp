/*
 * Tests colliders through Lua: ray casts against boxes, capsules, meshes and terrain, and what a
 * hit reports afterwards. The helpers cast straight down from a height of 10, so most checks come
 * down to the height of the surface found, as text or nil. Hits, colliders and nodes stay in Lua
 * globals from row to row; later rows move, disable or destroy them to see which parts of an
 * earlier hit follow. The last test builds a whole landscape from a bundle and has to clone it
 * into the scene before anything can be hit.
 */
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/physics/module.h"
#include "bindings/engine/rendering/module.h"
#include "bindings/util/math/module.h"
#include "engine/graphics/MaterialPropertyBlock.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/RaycastHit.h"
#include "engine/physics/Terrain.h"
#include "engine/physics/TerrainCollider.h"
#include "tests/support/Bundle.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"
#include "util/image/ImageCodec.h"

using namespace OmbraEngine;

namespace {

class CollidersTest
    : public LuaTest<Bindings::engineModule, Bindings::utilMathModule, Bindings::engineGraphicsModule,
                     Bindings::engineRenderingModule, Bindings::enginePhysicsModule> {
protected:
    // below passes a direction of length 2, yet distances come out in world units, so the cast has
    // to normalise it. Without a mask it passes -1, which has the bits of all layers set. A miss
    // returns no values at all, so hit is nil in heightAt and nil is returned instead of a text
    // with three decimals.
    CollidersTest() {
        give("ray", make<Box<Ray>>(Ray({0, 10, 0}, {0, -1, 0})).get());
        EXPECT_EQ(run(R"(
            function add(kind) return SceneNode.SceneNode(kind):AddComponent(kind) end
            function below(x, z, mask) return Physics.RayCastByVec(v3(x, 10, z), v3(0, -2, 0), 20, mask or -1) end
            function heightAt(x, z) local _, hit = below(x, z) return hit and ('%.3f'):format(hit.point.y) end)"),
                  "");
    }
};

TEST_F(CollidersTest, PropertiesReadBack) {
    // ice and hills are made here because collider and terrain properties need real assets as
    // values.
    give("ice", make<PhysicsMaterial>().get());
    give("hills", make<TerrainData>().get());
    EXPECT_EQ(run(eachPair(Collider::Type, "add('MeshCollider')",
                           {.values = "sharedMaterial = ice", .skipped = "material"})),
              "");
    EXPECT_EQ(run(eachPair(BoxCollider::Type, "add('BoxCollider')")), "");
    EXPECT_EQ(
        run(eachPair(MeshCollider::Type, "add('MeshCollider')", {.values = "sharedMesh = Mesh.Mesh()"})), "");
    // RayCast returns success and hit; select(2, ...) passes on the hit alone.
    EXPECT_EQ(run(eachPair(RaycastHit::Type, "select(2, add('BoxCollider'):RayCast(ray, 20))")), "");
    EXPECT_EQ(run(eachPair(Terrain::Type, "add('Terrain')",
                           {.values = "terrainData = hills, materialTemplate = Material.Material()"})),
              "");
    // This is why material is skipped above: assigning it doesn't store ice itself but a copy,
    // which also becomes the sharedMaterial. With nothing assigned it reads nil.
    check({{"local c = add('BoxCollider') local none = c.material c.material = ice "
            "return none, c.material == ice, c.material == c.sharedMaterial",
            "nil, false, true"}});
}

TEST_F(CollidersTest, Casts) {
    // The cube reaches from -0.5 to 0.5, so a ray from 10 hits after 9.5, and a limit of exactly
    // 9.5 still counts. Physics casts give a plain table of five fields, and nothing when they
    // miss or get a distance of the wrong type. A hit from a collider's own RayCast looks things
    // up when asked: once the box hangs under a body, the older hit reports that body and its
    // transform, and after the node is destroyed it reports nil. Turned by 45 degrees, the box
    // shows that Contains and ClosestPointOnBounds use the enclosing bounds (0.707) while
    // ClosestPoint uses the box itself (0.5 * 0.707 = 0.354).
    check({
        {"box = SceneNode.CreatePrimitive(PrimitiveType.Cube):GetComponent('BoxCollider') "
         "local ok, hit = below(0, 0) local keys = 0 for _ in pairs(hit) do keys = keys + 1 end "
         "return ok, keys, hit.collider == box, hit.distance, hit.normal, hit.point, "
         "hit.barycentricCoordinate",
         "true, 5, true, 9.5, Vector3(0, 1, 0), Vector3(0, 0.5, 0), Vector3(0, 0, 0)"},
        {"return select('#', below(3, 0)), select('#', below(0, 0, 2)), "
         "select('#', Physics.RayCastByVec(v3(0, 9, 0), v3(0, -1, 0), 'far', -1))",
         "0, 0, 0"},
        {"Physics.RayCastByVec(v3(), v3(), 1)", "RayCastByVec must be >= 4 params", error},
        {"box:expand_set_center(3, 1) return heightAt(0, 0), heightAt(3, 0)", "nil, 1.500"},
        {"local ok, hit = box:RayCast(ray, 20) return ok, hit.distance, hit.collider, hit.transform",
         "false, 0, nil, nil"},
        {"box.center = v3() ok, hit = box:RayCast(ray, 9.5) "
         "return ok, hit.triangleIndex, hit.textureCoordinate, hit.rigidBody, hit.transform == box.transform",
         "true, -1, Vector2(0, 0), nil, true"},
        {"body = add('RigidBody') box.transform.parent = body.transform "
         "return box.attachedRigidBody == body, hit.rigidBody == body, hit.transform == body.transform",
         "true, true, true"},
        {"box.transform.eulerAngles = v3(0, 45, 0) "
         "return box:Contains(v3(0.6, 0, 0.6)), box:expand_Contains(0.8, 0, 0), "
         "('%.3f'):format(box:ClosestPoint(v3(5, 0, 5)).x), ('%.3f'):format(box:ClosestPointOnBounds(v3(5, "
         "0, 5)).x)",
         "true, false, 0.354, 0.707"},
        {"box.enabled = false return heightAt(0, 0), (box:RayCast(ray, 20))", "nil, false"},
        {"box:RayCast(nil, 1)", "expected, got nil", error},
        {"box.sceneNode:AddComponent('Collider')", "can't be added", error},
        {"SceneNode.DestroyImmediate(box.sceneNode) return hit.collider, hit.transform, "
         "hit.lightmapCoordinate",
         "nil, nil, Vector2(0, 0)"},
    });
}

TEST_F(CollidersTest, AMeshTellsTheTriangleAndItsCoordinates) {
    // The ray meets the second triangle, index 1, with weights 0.25, 0.25, 0.5 for vertices 0, 1,
    // 2. The first uv set gives (0.25, 0.5), the second (0.75, 0.5), and the lightmap scales and
    // shifts the latter: 0.75 * 0.5 + 0.5 = 0.875. The NaN vertex belongs to no triangle and must
    // not disturb the cast. Emptying the mesh leaves the collider's shape as it was until
    // sharedMesh is assigned again, whereas texture coordinates are looked up in the current mesh
    // and drop to zero at once.
    check({
        {"mesh = Mesh.Mesh() mesh.vertices = {v3(-1, 0, -2), v3(3, 0, -2), v3(-1, 0, 2), v3(-9, 0, -9), "
         "v3(0/0)} "
         "mesh.triangles = {3, 0, 2, 0, 1, 2} "
         "mesh.uv = {v2(0, 0), v2(1, 0), v2(0, 1), v2(), v2()} mesh.uv2 = {v2(1, 1), v2(0, 1), v2(1, 0), "
         "v2(), v2()} "
         "floor = add('MeshCollider') floor.sharedMesh = mesh "
         "floor.sceneNode:AddComponent('MeshRenderer').lightmapScaleOffset = v4(0.5, 0.5, 0.5, 0) "
         "ok, hit = floor:RayCast(ray, 20) return hit.triangleIndex, hit.barycentricCoordinate, "
         "hit.textureCoordinate, hit.secondTextureCoordinate, hit.lightmapCoordinate",
         "1, Vector3(0.25, 0.25, 0.5), Vector2(0.25, 0.5), Vector2(0.75, 0.5), Vector2(0.875, 0.25)"},
        {"mesh.triangles, mesh.uv = {}, {} return heightAt(0, 0), hit.textureCoordinate",
         "0.000, Vector2(0, 0)"},
        {"floor.sharedMesh = mesh return heightAt(0, 0), hit.textureCoordinate", "nil, Vector2(0, 0)"},
        {"floor.sharedMesh = nil return floor.sharedMesh, hit.textureCoordinate", "nil, Vector2(0, 0)"},
    });
}

TEST_F(CollidersTest, ABundleHoldsALandscape) {
    GreyImage slope(2, 2);
    // The two pixels with y = 1 are at full height, the others at 0, so the ground rises along z
    // from 0 to the size's 4 units over a length of 8.
    slope.at(0, 1) = slope.at(1, 1) = 65535;
    const ImageCodec::Bytes png = ImageCodec::encodePng(slope);
    const TestBundle bundle(R"(<bundle name="land">
      <asset class="SceneNode" name="Land">
        <component class="Transform" localPosition="0 1 0"/>
        <component class="Terrain" terrainData="hills" heightmapPixelError="9"/>
        <component class="TerrainCollider" terrainData="hills"/>
        <child><component class="CapsuleCollider" center="-5 0 0" radius="2" height="9" direction="2"/></child>
        <child><component class="MeshCollider" sharedMesh="roof"/></child>
      </asset>
      <asset class="TerrainData" as="hills" heightmap="slope.png" size="10 4 8"/>
      <asset class="Mesh" as="roof">
        <vertices><item value="20 3 0"/><item value="30 3 0"/><item value="20 3 9"/></vertices>
        <triangles><item value="0"/><item value="1"/><item value="2"/></triangles>
      </asset>
    </bundle>)",
                            {&Terrain::Type, &TerrainCollider::Type, &TerrainData::Type,
                             &CapsuleCollider::Type, &MeshCollider::Type, &Mesh::Type},
                            {{"slope.png", std::string(png.begin(), png.end())}});
    // Assets of a bundle are not part of the scene, so nothing is active or hit until the clone is
    // made.
    check({{"return Terrain.activeTerrain, #Terrain.activeTerrains, heightAt(5, 2)", "nil, 0, nil"}});
    bundle.clone();
    give("block", make<MaterialPropertyBlock>().get());
    // At z = 2 the slope is 2 / 8 * 4 = 1 high; SampleHeight returns that, while a cast adds the
    // node's height of 1 and finds 2. Positions past the edge are clamped, NaN gives 0. The
    // capsule lies along z with its top at 1 + 2 = 3, the roof at 3 + 1 = 4. Both terrains share
    // one TerrainData, so destroying it takes the ground from under both.
    check({
        {"land = Terrain.activeTerrain return land.heightmapPixelError, land:GetPosition(), "
         "land:SampleHeight(v3(5, 0, 2)), land:expand_SampleHeight(5, 0, 99), land:expand_SampleHeight(0/0, "
         "0, 0/0)",
         "9, Vector3(0, 1, 0), 1, 4, 0"},
        {"return heightAt(5, 2), heightAt(-5, 2), heightAt(21, 1)", "2.000, 3.000, 4.000"},
        {"other = Terrain.CreateTerrainObject(land.terrainData) other.position = v3(100, 0, 0) "
         "land:SetNeighbors(nil, other:GetComponent('Terrain')) return #Terrain.activeTerrains, "
         "heightAt(105, 2)",
         "2, 1.000"},
        {"land.enabled = false return Terrain.activeTerrain.sceneNode == other", "true"},
        {"return Terrain.CreateTerrainObject(nil):GetComponent('Terrain'):SampleHeight(v3())", "0"},
        {"land:SetSplatMaterialPropertyBlock(nil) land:GetSplatMaterialPropertyBlock(block)", ""},
        {"land:GetSplatMaterialPropertyBlock(nil)", "MaterialPropertyBlock", error},
        {"SceneNode.DestroyImmediate(land.terrainData, true) return heightAt(5, 2), heightAt(105, 2)",
         "nil, nil"},
    });
    // Neither the loading nor the calls with nil may leave a message behind.
    EXPECT_EQ(log, std::vector<std::string>());
}

} // namespace
