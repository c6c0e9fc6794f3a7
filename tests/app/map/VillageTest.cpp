/*
 * Covers the parts of the village outside presets and lightmaps: script properties, interactive
 * grass, fences, a restart of the game and the example in the documentation. Most tests change the
 * scene through Lua or engine calls and then read the resulting meshes vertex by vertex. Several
 * of the classes keep static state that outlives a single game, so the tests put it back
 * themselves or check that a restart clears it.
 */
#include "engine/Random.h"
#include "engine/rendering/MeshFilter.h"
#include "engine/rendering/MeshRenderer.h"
#include "environment/grass/InteractiveGrass.h"
#include "environment/grass/InteractiveGrassManager.h"
#include "environment/grass/InteractiveGrassMove.h"
#include "environment/grass/InteractiveGrassRuntimeCreator.h"
#include "environment/map/CullingArea.h"
#include "environment/map/MapPresets.h"
#include "environment/water/CommandBuffer_ClearWater.h"
#include "tests/app/map/MapGame.h"
#include "tests/support/Pairs.h"
#include "util/image/ImageCodec.h"

using namespace OmbraEngine;

namespace {

using Village = MapGame;

TEST_F(Village, EachPropertyReadsBackWhatWasWritten) {
    using Water = CommandBuffer_ClearWater;
    // The tuple refers to the static settings themselves; the copy below is taken by value, so it
    // keeps the old contents while the scripts write new ones.
    const auto settings =
        std::tie(Water::drawUnderWater, Water::rendererQueueInWater, Water::underWaterShaderName,
                 Water::underWaterTransparentShaderName, Water::ignoreShaders);
    const auto before = std::apply([](auto... value) { return std::tuple(value...); }, settings);
    give("mover", make<InteractiveGrassMove>().get());
    // The new component gets its lists by hand, because those of a freshly added MapPresets are
    // null, as the last check of this test shows.
    run(R"(given, wood = map:GetComponent('MapPresets'), rendererOf('bed').sharedMaterial
           function emptyPresets()
               local made = node('n'):AddComponent('MapPresets')
               made.materials, made.materialRefs, made.presets = nil, {}, {}
               return made
           end)");
    const std::tuple<TypeInfo&, const char*, const char*> tables[]{
        {InteractiveGrassMove::Type, "mover", ""},
        {MapPresets::Type, "emptyPresets()",
         "onFinish = given.onFinish, terrain = given.terrain, materials = {wood}, materialRefs = "
         "given.materialRefs, presets = given.presets"},
        {Water::Type, "node('n'):AddComponent('CommandBuffer_ClearWater')",
         "m_BlurShader = Shader.Find('Blur'), m_Material = rendererOf('bat').material, ignoreShaders = {'a', "
         "'b'}"},
    };
    for (const auto& [type, make, values] : tables)
        EXPECT_EQ(run(eachPair(type, make, {.values = values})), "");
    // The statics outlive this game, so the settings go back for the tests that follow;
    // functionEnabled has a setter and is not in the tuple.
    Water::setFunctionEnabled(false);
    std::apply([&](auto&... setting) { std::tie(setting...) = before; }, settings);

    // Reading a preset twice gives the same object, so scripts may compare them, while each
    // instance has presets of its own, apart from the template's.
    check({
        {"return given.presets[2]:_Get_('name'):ToString(), given.materialRefs[2]:_Get_('renderer').name",
         "winter, tree"},
        {"return given.presets[1] == given.presets[1], given.presets[1] == "
         "template:GetComponent('MapPresets').presets[1], #given.materials",
         "true, false, 0"},
        {"return eye:AddComponent('MapPresets').presets", "NullReference", error},
    });
}

TEST_F(Village, AHareCrossesADenseAndASparsePatch) {
    // The hare moves in small steps with three frames at each, so the grass can react to every
    // position along the way.
    for (const int x : {1, 3, 4, 5, 7}) {
        ASSERT_EQ(run(fmt::format("find('hare').position = v3({})", x)), "");
        for (int i = 0; i < 3; ++i) frame();
    }
    const auto bent = [](const SceneNode* patch) { // by a tenth of the amount
        std::string text;
        for (const Vector2 shake : patch->GetComponent<MeshFilter>()->sharedMesh->uv2())
            text += shake.x == -1 ? "." : std::to_string(std::lround(shake.x / 10));
        return text;
    };
    EXPECT_EQ(bent(SceneNode::Find("dense")), "...2...2");
    EXPECT_EQ(bent(SceneNode::Find("sparse")), ".2...2.."); // its second cell is bare
    // The fourth vertex of dense is bent on the map, but not in the template, so the bending must
    // go to a mesh of the instance's own.
    EXPECT_EQ(run("return template:FindDirect('dense'):GetComponent('MeshFilter').sharedMesh.uv2[4]"),
              "Vector2(-1, -1)");
}

TEST_F(Village, BothBuildersPlantTheSamePatchOnASlope) {
    GreyImage heights(2, 2); // from x = 5 to 15 it rises by 5
    heights.at(1, 0) = heights.at(1, 1) = 65535;
    const ImageCodec::Bytes png = ImageCodec::encodePng(heights);
    // The scene made active below has the name of this folder, so both files must be written
    // first.
    write("assets/maps/slope/map.xml", "<map x='0' z='0' cell='10' low='0' high='5'/>");
    write("assets/maps/slope/height.png", std::string(png.begin(), png.end()));
    run("SceneManager.SetActiveScene(SceneManager.CreateScene('slope'))");
    Terrain& terrain = componentOf<Terrain>("ground");
    // With this size and the scale and offset below, a world x maps to x / 20 * 0.5 + 0.25 and z
    // to z / 40 * 0.5, which are the x / 40 + 0.25 and z / 80 expected at the end.
    terrain.terrainData->setSize({20, 1, 40});
    terrain.lightmapIndex = 3;
    terrain.lightmapScaleOffset = {0.5f, 0.5f, 0.25f, 0};

    SceneNode& node = *SceneNode::Create();
    node.transform()->setPosition({7, 1, 8});
    const auto& filter = *node.AddComponent<MeshFilter>();
    const auto& renderer = *node.AddComponent<MeshRenderer>();
    auto& patch = *node.AddComponent<InteractiveGrass>();
    auto& creator = *node.AddComponent<InteractiveGrassRuntimeCreator>();
    // Gives either builder the same input. The random sequence is restarted right before each
    // Create, as otherwise the second builder would draw other numbers and the meshes could not be
    // equal.
    const auto plant = [&](auto& builder, std::vector<std::uint8_t> mask) {
        builder.xCount = builder.zCount = 3;
        builder.uvLayout = GrassBuilder::UVlayout::Four;
        // Only the third part has a weight, so the random choice has a single outcome.
        builder.uvWeights = {0, 0, 2, 0};
        builder.grassesMask = std::make_shared<std::vector<std::uint8_t>>(mask);
        Random::InitState(29);
        return builder.Create(&terrain);
    };
    EXPECT_THROW(creator.Create(&terrain), InvalidOperationException);
    // Nine cells need nine bits, so a mask of one byte is refused. Neither failed call may leave a
    // mesh on the filter.
    EXPECT_THROW(plant(creator, {0xff}), InvalidOperationException);
    expectLog({"isGrassError", "Length not match"});
    EXPECT_FALSE(filter.sharedMesh);
    // A mask of the right length with no bit set is no error; it gives a mesh without vertices.
    EXPECT_EQ(plant(creator, {0, 0})->vertexCount(), 0);
    EXPECT_THROW(creator.Create(nullptr), ArgumentNullException);

    patch.size = creator.spacingDistance = 2;
    patch.grassSize = creator.size = 0.5f;
    // The bits 0, 2, 4 and 8 are set, which makes four blades of eight vertices each. The patch
    // builds last, so its mesh is the one on the filter.
    const Ref<Mesh> created = plant(creator, {0b10101, 1}), mesh = plant(patch, {0b10101, 1});
    EXPECT_TRUE(filter.sharedMesh == mesh && mesh->vertices() == created->vertices() &&
                mesh->tangents == created->tangents);
    ASSERT_EQ(mesh->vertexCount(), 4 * 8);
    // The first two vertices of a blade are the ends of its foot; their middle is where it stands.
    const auto rootOf = [&](int blade) {
        return (mesh->vertices()[8 * blade] + mesh->vertices()[8 * blade + 1]) / 2;
    };
    // Blade 1 is cell 2 of the first row: two steps of 2 give x = 4. In the world that is x = 11,
    // where the ground is (11 - 5) / 2 = 3 high, or 2 above the node.
    EXPECT_LT(distanceBetween(rootOf(1), {4, 2, 0}), 1e-3);
    // Blade 2 is cell 4, the middle one. Odd rows are shifted back by half a step, so x is 1
    // instead of 2; at world x = 8 the ground is 1.5 high, 0.5 above the node.
    EXPECT_LT(distanceBetween(rootOf(2), {1, 0.5f, 2}), 1e-3); // in an odd row
    // The second quad of the first blade has vertices 4 to 7 of its own and shares none with the
    // first quad.
    EXPECT_EQ(std::vector(mesh->subMeshes[0].begin() + 6, mesh->subMeshes[0].begin() + 12),
              (std::vector{5, 4, 6, 5, 6, 7}));
    EXPECT_EQ(mesh->uv[3], (Vector2{0.5f, 1}));
    EXPECT_NEAR(mesh->tangents[3].z, 0.5f, 0.125f);

    // Through its tangent each vertex finds the place below it in the terrain's lightmap.
    EXPECT_EQ(renderer.lightmapIndex, 3);
    const Vector4 tiling = renderer.lightmapScaleOffset;
    for (int i = 0; i < mesh->vertexCount(); ++i) {
        const Vector3 world = node.transform()->TransformPoint(mesh->vertices()[i]);
        EXPECT_EQ(
            (Vector2{mesh->tangents[i].x * tiling.x + tiling.z, mesh->tangents[i].y * tiling.y + tiling.w}),
            (Vector2{world.x / 40 + 0.25f, world.z / 80}));
    }
    patch.grassSize = 0;
    // A blade of size 0 must give tangents of zeros rather than values that are not numbers.
    EXPECT_EQ(plant(patch, {1, 0})->tangents.at(0), Vector4());
}

TEST_F(Village, AFenceClosesItsRing) {
    // The second call has too few points for a fence and must leave the mesh of the first one in
    // place.
    ASSERT_EQ(run("GameUtil.CreateFencingMesh(find('pond'), {v3(), v3(5), v3(5, 3)}) "
                  "GameUtil.CreateFencingMesh(find('pond'), {v3()})"),
              "");
    const Mesh& fence = *componentOf<MeshFilter>("pond").sharedMesh;
    // Each point gives a lower vertex 1 below it and an upper one 2 above it, so the last point at
    // height 3 spans 2 to 5.
    EXPECT_EQ(fence.vertices(),
              (std::vector<Vector3>{{0, -1, 0}, {0, 2, 0}, {5, -1, 0}, {5, 2, 0}, {5, 2, 0}, {5, 5, 0}}));
    EXPECT_EQ(fence.uv, (std::vector<Vector2>{{0, 0}, {0, 1}, {1, 0}, {1, 1}, {1, 0}, {1, 1}}));
    // Three points make three sides of two triangles; the last six indices lead from vertices 4
    // and 5 back to 0 and 1 and close the ring.
    EXPECT_EQ(fence.triangles(), (std::vector{0, 1, 2, 1, 3, 2, 2, 3, 4, 3, 5, 4, 4, 5, 0, 5, 1, 0}));
    check({
        {"return find('tree'):GetComponent('MeshFilter').sharedMesh.vertexCount",
         "2"}, // which the pond had shared
        {"GameUtil.CreateFencingMesh(eye, {v3(), v3()})", "MeshFilter", error},
    });
}

TEST_F(Village, ARestartLeavesNothingOfTheFormerGame) {
    // The map lies in the scene that goes with the stop; the camera stays.
    const Ref<InteractiveGrassMove> mover = make<InteractiveGrassMove>();
    InteractiveGrassManager::AddMoveObject(*mover);
    addMaterial("ice", "");
    run("GameUtil.SyncLoadManually('ice.ombext')"); // so that the switch waits for the task queue alone
    // The former map is replaced by one in the first scene. The time limit of -1 is set just
    // before the switch and the batching, so both are still waiting when the game restarts; their
    // callback is Lua's error, which would raise if it were called.
    ASSERT_EQ(
        afterFrame("destroy(map) SceneManager.SetActiveScene(runtimeScene) map = template:Instantiate() "
                   "KZDebug.Instance:SetSuppressLog(false) CommandBuffer_ClearWater.functionEnabled = true",
                   "GameUtil.SetLoadTimeLimit(-1) GameUtil.SwitchMapPreset(map, 'winter', error) "
                   "GameUtil.StaticBatching(map, error)"),
        "");
    // A weak reference does not keep the map alive, so it turns empty when the map is destroyed.
    const Weak<SceneNode> map = SceneNode::Find("village");
    // The buffer has to be there before the restart, or its absence afterwards would prove
    // nothing.
    EXPECT_EQ(componentOf<Camera>("eye").commandBuffers.count(), 1);
    restart();
    frame();
    EXPECT_FALSE(map || SceneNode::Find("CullingAreaManager"));
    EXPECT_TRUE(InteractiveGrassManager::grasses().empty() && InteractiveGrassManager::moveObjects().empty());
    EXPECT_EQ(componentOf<Camera>("eye").commandBuffers.count(), 0);
    // The suppression of logs returns to true although the script turned it off. The switch for
    // the water survives the restart, so the test has to turn it off itself.
    EXPECT_TRUE(CullingArea::isSuppressLog && CommandBuffer_ClearWater::functionEnabled());
    CommandBuffer_ClearWater::setFunctionEnabled(false);
}

TEST_F(Village, TheBundleOfTheDocumentationLoads) {
    std::ifstream file("docs/maps.md");
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    // Cuts out the first bundle of the page, up to the fence that closes its code block. If the
    // page has no bundle, substr throws and the test fails.
    const std::size_t begin = text.find("<bundle");
    write("assets/farm.ombext", text.substr(begin, text.find("```", begin) - begin));
    // Loading returns the id and then the template; select skips the id.
    EXPECT_EQ(afterFrame("destroy(map)",
                         "return select(2, GameUtil.SyncLoadManually('farm.ombext')):Instantiate().name"),
              "farm");
}

} // namespace
