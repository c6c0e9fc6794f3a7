/*
 * Checks renderers and mesh filters through Lua: how materials and meshes are shared or copied,
 * property overrides, list arguments, bounds, line points, hiding by node and skinning. Objects
 * pass between rows as Lua globals, and a few tests compare them with the engine's side through
 * references to the same renderers. The last test loads a rigged model from a bundle, moves its
 * bones and bakes the mesh to compare vertex positions.
 */
#include "bindings/engine/graphics/module.h"
#include "bindings/engine/module.h"
#include "bindings/engine/rendering/module.h"
#include "bindings/util/math/module.h"
#include "engine/graphics/MaterialPropertyBlock.h"
#include "engine/graphics/ShaderVariantCollection.h"
#include "engine/rendering/LineRenderer.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "engine/rendering/ParticleSystemRenderer.h"
#include "engine/rendering/SkinnedMeshRenderer.h"
#include "engine/rendering/SpriteRenderer.h"
#include "tests/support/Bundle.h"
#include "tests/support/LuaTest.h"
#include "tests/support/Pairs.h"

using namespace OmbraEngine;

namespace {

class RenderersTest : public LuaTest<Bindings::engineModule, Bindings::utilMathModule,
                                     Bindings::engineGraphicsModule, Bindings::engineRenderingModule> {
protected:
    // The sprite is 4 x 2 units with its pivot in the lower left corner, so its unflipped bounds
    // start at the node. add can name the node and hang it under a parent, which the tests by node
    // name and by child rely on. wood, mesh and node are shared by the scripts of a test.
    RenderersTest() {
        const Ref<Texture2D> texture = make<Texture2D>(4, 2);
        give("sprite", Sprite::Create(texture.get(), {0, 0, 4, 2}, {0, 0}, 1).get());
        EXPECT_EQ(run(R"(
            function add(kind, name, parent)
                local node = SceneNode.SceneNode(name or kind)
                node.parent = parent
                return node:AddComponent(kind)
            end
            function cube() return SceneNode.CreatePrimitive(PrimitiveType.Cube):GetComponent('Renderer') end
            function corners(renderer) return renderer.bounds.min, renderer.bounds.max end
            wood, mesh, node = Material.Material(), Mesh.Mesh(), SceneNode.SceneNode('node'))"),
                  "");
    }

    // The node must exist and carry a renderer, as neither pointer is checked. The reference holds
    // until that node is destroyed.
    static Renderer& rendererOn(const char* node) { return *SceneNode::Find(node)->GetComponent<Renderer>(); }
};

TEST_F(RenderersTest, PropertiesReadBack) {
    // A second sorting layer gives sortingLayerID and sortingLayerName another valid value to be
    // set to.
    engine.sortingLayers.layers.push_back({1, "other"});
    const auto pairs = [&](const TypeInfo& type, const PairOptions& options) {
        // Properties of the base type are tried on a MeshRenderer, a concrete kind that can be
        // added to a node.
        const std::string_view made = &type == &Renderer::Type ? "MeshRenderer" : type.shortName();
        EXPECT_EQ(run(eachPair(type, fmt::format("add('{}')", made), options)), "") << made;
    };
    // material and materials are left out because reading them gives the renderer its own copies,
    // as SharesAssetsUntilOneTakesItsOwn shows.
    pairs(Renderer::Type, {.values = "sharedMaterial = wood, sharedMaterials = {wood, wood}, "
                                     "lightProbeProxyVolumeOverride = node, probeAnchor = node.transform",
                           .linked = "sharedMaterial sharedMaterials, sortingLayerID sortingLayerName, "
                                     "castShadows shadowCastingMode, useLightProbes lightProbeUsage, "
                                     "motionVectors motionVectorGenerationMode",
                           .skipped = "material materials"});
    pairs(MeshFilter::Type, {.values = "sharedMesh = mesh", .skipped = "mesh"});
    pairs(MeshRenderer::Type, {.values = "additionalVertexStreams = mesh"});
    pairs(SkinnedMeshRenderer::Type,
          {.values = "sharedMesh = mesh, bones = {node.transform}, localBounds = cube().bounds"});
    pairs(ParticleSystemRenderer::Type,
          {.values = "mesh = mesh, trailMaterial = wood", .linked = "mesh meshCount"});
    pairs(SpriteRenderer::Type, {.values = "sprite = sprite"});
    pairs(LineRenderer::Type, {.values = "widthCurve = AnimationCurve.Linear(0, 0, 1, 1), "
                                         "colorGradient = add('LineRenderer').colorGradient",
                               .linked = "positionCount numPositions"});
}

TEST_F(RenderersTest, SharesAssetsUntilOneTakesItsOwn) {
    // The first read of material copies the shared one and puts the copy in its place; later
    // reads, and assigning the list back to itself, keep that copy. An instantiated renderer
    // starts out sharing it and splits off at its own first read. With materials each slot gets a
    // separate copy even if two held the same material, and nil slots stay nil. Filters treat
    // meshes alike: emptying filter.mesh leaves the shared box with its 24 vertices. A cloned line
    // has its own width curve.
    check({
        {"a, b = cube(), cube() shared = a.sharedMaterial return b.sharedMaterial == shared", "true"},
        {"own = a.material own.color = Color.red "
         "return own ~= shared, a.material == own, a.materials[1] == own, a.sharedMaterial == own, "
         "shared.color.g",
         "true, true, true, true, 1"},
        {"a.materials = a.materials return a.material == own", "true"},
        {"copy = SceneNode.Instantiate(a) return copy.sharedMaterial == own", "true"},
        {"copy.material.color = Color.blue return own.color.b, a.material == own", "0, true"},
        {"b.materials = {shared, nil, shared} local list = b.materials "
         "return list[1] ~= shared, list[2], list[3] ~= list[1], b.materials[3] == list[3]",
         "true, nil, true, true"},
        {"SceneNode.DestroyImmediate(own) return a.material, a.sharedMaterial", "nil, nil"},

        {"filter = a:GetComponent('MeshFilter') box = filter.sharedMesh "
         "return copy:GetComponent('MeshFilter').sharedMesh == box",
         "true"},
        {"filter.mesh.vertices = {} return filter.mesh == filter.sharedMesh, filter.mesh.vertexCount, "
         "box.vertexCount, add('MeshFilter').mesh.vertexCount",
         "true, 0, 24, 0"},

        {"line = add('LineRenderer') SceneNode.Instantiate(line).widthCurve:RemoveKey(0) "
         "return #line.widthCurve.keys",
         "2"},
        {"return add('SpriteRenderer').material.shader.name", "Default/Sprite"},
    });
}

TEST_F(RenderersTest, OverridesStayWithTheirRenderer) {
    give("block", make<MaterialPropertyBlock>().get());
    run("a, b = add('MeshRenderer', 'a'), add('MeshRenderer', 'b') a.sharedMaterial = wood "
        "a:SetFloatProperty('_Cut', 2) a:expand_SetColorProperty('_Color', 1, 0, 0, 1) "
        "b:SetVectorProperty('_Clip', v4(1, 2, 3, 4))");
    // These refer to the renderers' live values, so they show what later scripts change. They must
    // not be used once the rows at the end have destroyed node a.
    const ShaderValues &a = rendererOn("a").propertyBlock, &b = rendererOn("b").propertyBlock;
    EXPECT_TRUE(a.GetFloat("_Cut") == 2 && a.GetColor("_Color") == Color::red() && !a.has("_Clip"));
    EXPECT_TRUE(b.has("_Clip") && !b.has("_Cut"));
    // The override of 2 is kept by the renderer; the material still reads 0 and has not been
    // replaced by a copy.
    EXPECT_EQ(run("return a.sharedMaterial == wood, wood:GetFloat('_Cut')"), "true, 0");

    // GetPropertyBlock copies the values, so block keeps _Cut after a is cleared. SetPropertyBlock
    // replaces what b had instead of merging, hence _Clip disappears.
    run("a:GetPropertyBlock(block) a:ClearProperty() b:SetPropertyBlock(block)");
    EXPECT_TRUE(a.isEmpty() && b.has("_Cut") && !b.has("_Clip"));
    // On a destroyed renderer a method call reports a null self, while setting a property says
    // that the object was destroyed.
    check({
        {"SceneNode.DestroyImmediate(a.sceneNode) a:SetFloatProperty('_Cut', 1)",
         "ArgumentNullException: self", error},
        {"a.sortingOrder = 1", "was destroyed", error},
    });
}

TEST_F(RenderersTest, ListsComeAsTablesOrAsHostArrays) {
    // The NoAlloc setters take a Lua table or a host array, the Raw ones a host array or nil,
    // where nil empties the list. Refused calls leave b with its two materials. A destroyed bone
    // leaves nil in its slot so that the others keep their index, and instantiating maps a bone on
    // the renderer's own node to the copy's node. Vertex streams are bits: 7 without 2 leaves 5,
    // so a query for 3 fails since it needs both bits, and masking with 6 gives 4.
    check({
        {"a, b = add('SkinnedMeshRenderer'), add('SkinnedMeshRenderer') stone = Material.Material() "
         "a:SetSharedMaterialsNoAlloc{wood, stone} list = a:RawGetSharedMaterials() "
         "b:SetSharedMaterialsNoAlloc(list) return b.sharedMaterials[2] == stone",
         "true"},
        {"b:SetSharedMaterialsNoAlloc{wood, nil, wood}", "got nil", error},
        {"b:SetSharedMaterialsNoAlloc(wood)", "Material[] expected", error},
        {"b:SetBonesNoAlloc(list)", "Transform[] expected", error},
        {"b:RawSetBones(list)", "InvalidCastException", error},
        {"b:RawSetSharedMaterials{wood}", "userdata expected", error},
        {"return #b.sharedMaterials", "2"},
        {"b:RawSetSharedMaterials(nil) local none = #b.sharedMaterials b:RawSetSharedMaterials(list) "
         "return none, #b.sharedMaterials",
         "0, 2"},
        {"a:SetBonesNoAlloc{node.transform, a.transform} b:RawSetBones(a:RawGetBones()) "
         "SceneNode.DestroyImmediate(node) return b.bones[1], b.bones[2] == a.transform",
         "nil, true"},
        {"local copy = SceneNode.Instantiate(a) return copy.bones[2] == copy.transform", "true"},

        {"p = add('ParticleSystemRenderer') p:SetMeshes_2({mesh, mesh, mesh}, 2) "
         "return p.meshCount, p:GetMeshes{mesh}, p:GetMeshes{mesh, nil, mesh}",
         "2, 1, 2"},
        {"p:SetMeshes_2({mesh}, 2)", "2 is not from 0 to 1", error},
        {"p:EnableVertexStreams(7) p:DisableVertexStreams(2) "
         "return p:AreVertexStreamsEnabled(5), p:AreVertexStreamsEnabled(3), p:GetEnabledVertexStreams(6)",
         "true, false, 4"},
    });
}

TEST_F(RenderersTest, BoundsFollowTheNode) {
    // The negative scale must not swap the corners: half of 2, 4, 6 around x = 10 gives 9 to 11,
    // -2 to 2, -3 to 3. Without a mesh the bounds shrink to the node's position, and reading them
    // leaves hasChanged alone. Flipping mirrors the sprite about its pivot. A line in world space
    // ignores its node, skips NaN points and grows by half its greatest width, 1 on each side; in
    // local space the node's height of 10 is added.
    check({
        {"r = cube() r.sceneNode.position = v3(10, 0, 0) r.sceneNode.localScale = v3(2, -4, 6) return "
         "corners(r)",
         "Vector3(9, -2, -3), Vector3(11, 2, 3)"},
        {"r.sceneNode.hasChanged = false r:GetComponent('MeshFilter').sharedMesh = nil "
         "return r.bounds.max, r.sceneNode.hasChanged",
         "Vector3(10, 0, 0), false"},
        {"r = add('SpriteRenderer') r.sprite = sprite r.flipX = true return corners(r)",
         "Vector3(-4, 0, 0), Vector3(0, 2, 0)"},
        {"r.drawMode = 1 r.size = v2(8, 1) return corners(r)", "Vector3(-8, 0, 0), Vector3(0, 1, 0)"},
        {"r = add('LineRenderer') r.sceneNode.position = v3(0, 10, 0) r:SetPositions{v3(), v3(4), v3(0/0)} "
         "r:SetWidth(1, 2) return corners(r)",
         "Vector3(-1, -1, -1), Vector3(5, 1, 1)"},
        {"r.useWorldSpace = false return r.bounds.center", "Vector3(2, 10, 0)"},
    });
}

TEST_F(RenderersTest, ALineChecksItsIndicesAndDropsNeedlessPoints) {
    // With a tolerance of 0.1 the point that is 0.05 off the straight line goes, and so does one
    // of the two equal end points, leaving four of six. A NaN tolerance removes nothing.
    // GetPositions writes as many points as the given table has room for, here 1. Indices run from
    // 0 to positionCount - 1, added points start at zero, and an absurd count is refused before
    // anything is allocated for it.
    check({
        {"line = add('LineRenderer') line:SetPositions{v3(), v3(1, 0.05), v3(2), v3(3, 2), v3(4), v3(4)} "
         "line:Simplify(0.1) return line.positionCount, line:GetPosition(1), line:GetPosition(2)",
         "4, Vector3(2, 0, 0), Vector3(3, 2, 0)"},
        {"line:Simplify(0/0) return line:GetPositions{v3()}, line.positionCount", "1, 4"},
        {"line:GetPosition(4)", "4 is none", error},
        {"line:SetPosition(-1, v3())", "-1 is none", error},
        {"line.positionCount = 20000 return line:GetPosition(19999)", "Vector3(0, 0, 0)"},
        {"line.positionCount = 2e9", "2000000000 is not", error},
        {"line:SetVertexCount(-1)", "-1 is not", error},
    });
}

TEST_F(RenderersTest, TheNodeFindsAndHidesItsRenderers) {
    // The four nodes differ in what counts for the searches: off is disabled but its node is
    // active, asleep is enabled on an inactive node. names overwrites the list it is given.
    run(R"(
        function names(list) for i, r in ipairs(list) do list[i] = r.name end return table.concat(list, ' ') end
        add('SkinnedMeshRenderer', 'skin', node) add('LineRenderer', 'line', node)
        add('MeshRenderer', 'off', node).enabled = false
        add('MeshRenderer', 'asleep', node).sceneNode:SetActive(false))");
    // GetRenderersInChildren goes by the enabled flag, so it lists asleep and omits off.
    // GetMeshRenderersInChildren goes by active nodes instead, leaves out the line and puts mesh
    // renderers before skinned ones. Hiding skips the inactive node. Showing again enables off as
    // well, because the state from before the hiding isn't remembered.
    check({
        {"return names(node:GetRenderersInChildren())", "skin line asleep"},
        {"return names(node:GetMeshRenderersInChildren()), names(node:GetMeshRenderersInChildren(true))",
         "off skin, off asleep skin"},
        {"node:RenderHide(true) return names(node:GetRenderersInChildren())", "asleep"},
        {"node:RenderHide() return names(node:GetRenderersInChildren())", "skin line off asleep"},
        {"SceneNode.CreatePrimitive(6)", "6 is no kind", error},
    });
}

// The weights are deliberately uneven: vertex 1 is split between both bones, vertex 2 gives half
// to bone 9, which doesn't exist, vertex 3 names bone -1 and vertex 4 has no entry. The second
// bind pose shifts x by -1 and so cancels the elbow's position of 1, which leaves the mesh
// unchanged at rest. References such as toon point to assets further down, so they can't be
// resolved in a single pass from top to bottom.
constexpr std::string_view armText = R"(<bundle name="arm">
  <asset class="SceneNode" name="Arm">
    <component class="SkinnedMeshRenderer" sharedMesh="shape" sortingOrder="3">
      <sharedMaterials><item value="skin"/><item value="plain"/></sharedMaterials>
      <bones><item value="shoulder"/><item value="elbow"/></bones>
    </component>
    <child name="Shoulder"><component class="Transform" as="shoulder"/></child>
    <child name="Elbow"><component class="Transform" as="elbow" localPosition="1 0 0"/></child>
  </asset>
  <asset class="Mesh" as="shape">
    <vertices><item value="1 0 0"/><item value="2 0 0"/><item value="3 0 0"/><item value="4 0 0"/></vertices>
    <boneWeights>
      <item weight0="0.75" boneIndex1="1" weight1="0.25"/>
      <item boneIndex0="1" weight0="0.5" boneIndex1="9" weight1="0.5"/>
      <item boneIndex0="-1" weight0="1"/>
    </boneWeights>
    <bindposes>
      <item value="1 0 0 0  0 1 0 0  0 0 1 0  0 0 0 1"/><item value="1 0 0 -1  0 1 0 0  0 0 1 0  0 0 0 1"/>
    </bindposes>
  </asset>
  <asset class="Material" as="skin" shader="toon">
    <properties><item name="_Color" color="1 0.5 0 1"/><item name="_MainTex" scale="2 2"/></properties>
    <shaderKeywords><item value="RIM"/></shaderKeywords>
  </asset>
  <asset class="Material" as="plain" shaderName="Default/Sprite"/>
  <asset class="Shader" as="toon" name="Test/Toon" renderQueue="2100">
    <properties><item name="_Edge" number="0.5"/></properties>
    <tags><item name="Kind" value="Toon"/></tags>
  </asset>
  <asset class="ShaderVariantCollection" as="variants">
    <variants><item shader="toon"/><item shader="toon"><keywords><item value="RIM"/></keywords></item></variants>
  </asset>
</bundle>)";

TEST_F(RenderersTest, AModelComesFromABundleAndIsBakedInItsPose) {
    const TestBundle arm(armText, {&Material::Type, &Mesh::Type, &Shader::Type,
                                   &ShaderVariantCollection::Type, &SkinnedMeshRenderer::Type});
    EXPECT_TRUE(log.empty()) << log[0];
    give("arm", arm.clone());
    give("variants", arm.find<ShaderVariantCollection>("variants"));
    // skin takes _Edge, the tag and the queue of 2100 from its shader, as it sets none itself.
    // Raising the elbow by 4 lifts vertex 1 by 0.25 * 4 = 1. Vertex 2 rises by the full 4, since
    // the weight of the bone that doesn't exist is left out and the rest scaled up to 1. Vertices
    // 3 and 4 stay put. Moving the arm to (8, 8, 8) doesn't show, as baking is relative to the
    // renderer. With OneBone vertex 1 follows just its stronger bone, the shoulder, and a
    // destroyed elbow lifts nothing.
    check({
        {"r = arm:GetComponent('Renderer') local skin = r.sharedMaterial "
         "return skin.shader == Shader.Find('Test/Toon'), skin.color.g, skin.mainTextureScale.x, "
         "skin:GetFloat('_Edge'), skin:GetTag('Kind', false, nil), skin:IsKeywordEnabled('RIM'), "
         "skin.renderQueue",
         "true, 0.5, 2, 0.5, Toon, true, 2100"},
        {"return r.sharedMaterials[2].renderQueue, r.sortingOrder, r.bounds.max.x", "3000, 3, 4"},
        {"variants:WarmUp() return variants.shaderCount, variants.variantCount, variants.isWarmedUp",
         "1, 2, true"},

        {"arm.position = v3(8, 8, 8) arm:FindDirect('Elbow').localPosition = v3(1, 4, 0) mesh.name = 'baked' "
         "r:BakeMesh(mesh) return mesh.name, #mesh.boneWeights, unpack(mesh.vertices)",
         "baked, 0, Vector3(1, 1, 0), Vector3(2, 4, 0), Vector3(3, 0, 0), Vector3(4, 0, 0)"},
        {"r.quality = SkinQuality.OneBone r:BakeMesh(mesh) return mesh.vertices[1].y, mesh.bounds.max.y",
         "0, 4"},
        {"SceneNode.DestroyImmediate(arm:FindDirect('Elbow')) r:BakeMesh(mesh) return mesh.vertices[2].y",
         "0"},
        {"r:SetBlendShapeWeight(2e9, 0.5) return r:GetBlendShapeWeight(2e9), r:GetBlendShapeWeight(0)",
         "0.5, 0"},
        {"r:GetBlendShapeWeight(-1)", "no blend shape -1", error},
    });

    // This comes after the check for an empty log, because loading this bundle is meant to write
    // to it. An unknown shader name is reported there and does not stop the loading with an
    // exception.
    const TestBundle misspelt(
        R"(<bundle name="b"><asset class="Material" shaderName="Default/Spirte"/></bundle>)",
        {&Material::Type});
    EXPECT_TRUE(logged("there is no shader \"Default/Spirte\""));
}

} // namespace
